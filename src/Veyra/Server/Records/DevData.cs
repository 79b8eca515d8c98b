using Newtonsoft.Json;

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
