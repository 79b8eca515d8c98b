namespace Larkspur.Utilities;

public static class DictionaryExtensions
{
    public static TValue? GetOrDefaultValue<TKey, TValue>(this IReadOnlyDictionary<TKey, TValue> _dict, TKey _key, TValue? _default = default) =>
        _dict.TryGetValue(_key, out var value) ? value : _default;
}
