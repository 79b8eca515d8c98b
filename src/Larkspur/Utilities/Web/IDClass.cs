namespace Larkspur.Utilities;

/// <summary>A list of identifiers, as read from JSON.</summary>
public sealed class IDClass
{
    public List<string>? identifiers;
}
