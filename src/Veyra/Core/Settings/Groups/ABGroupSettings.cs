namespace Veyra.Core;

/// <summary>Groups of players who get other remote values, to see what works better.</summary>
public sealed partial class ABGroupSettings
{
    public List<ABGroup> ABGroups = [];
}
