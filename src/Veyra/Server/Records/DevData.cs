using Larkspur.Versioning;
using Newtonsoft.Json;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>Switches that only developers have.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class DevData
{
    /// <summary>The A/B group to be in, in place of the player's own.</summary>
    [JsonProperty] public string? ABGroup { get; set; }

    /// <summary>Shows every item of the catalogue, also hidden ones and those of other variants.</summary>
    [JsonProperty] public bool ShowAllBundles { get; set; }

    [JsonProperty] public bool DisableDailyRewardTimer { get; set; }
}

/// <summary>Removes its object from the game that players get.</summary>
public class HideInProduction : Component
{
    /// <summary>Keeps it for developers, while the debug tools are on.</summary>
    public bool AllowForDevUsers;

    protected override void OnEnable()
    {
        if (CurrentBundleVersion.IsDebugBuild) return;
        if (AllowForDevUsers && VeyraServerSettings.Settings.DebugToolsEnabled && ServerService.User.IsDevUser) return;
        Destroy(Object);
    }
}
