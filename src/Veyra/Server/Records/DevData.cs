using Newtonsoft.Json;

namespace Veyra.Server;

/// <summary>Switches that only developers have.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class DevData
{
    /// <summary>The A/B group to use instead of the player's own.</summary>
    [JsonProperty] public string? ABGroup { get; set; }

    /// <summary>Shows every item in the catalogue, including hidden ones and those of other variants.</summary>
    [JsonProperty] public bool ShowAllBundles { get; set; }

    [JsonProperty] public bool DisableDailyRewardTimer { get; set; }
}
