using Larkspur.Localisation;

namespace Veyra.Core;

/// <summary>What the game tells after an update.</summary>
public sealed class NewUpdateSettings
{
    public LocID UpdateDescLocId = new();
    public string UpdateVersion = "1.0";
}
