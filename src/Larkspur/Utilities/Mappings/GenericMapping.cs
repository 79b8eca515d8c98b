namespace Larkspur.Utilities;

/// <summary>A key with its value, as settings list them.</summary>
public class GenericMapping<TKey, TValue> : GenericMappingBase
{
    public TKey key = default!;
    public TValue value = default!;

    public override string ToString() => $"{key} -> {value}";
}
