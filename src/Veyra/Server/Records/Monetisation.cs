using Newtonsoft.Json;

namespace Veyra.Server;

/// <summary>The state of the limited-time offers.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class Monetisation
{
    public sealed class LimitedTimeOfferData
    {
        public bool HasBeenSeen { get; set; }

        /// <summary>When the offer ends, in seconds of the server's clock since the year 1; 0 until it starts.</summary>
        public double ExpireTime { get; set; }

        public bool SmallBundleBought { get; set; }
        public bool MediumBundleBought { get; set; }
        public bool LargeBundleBought { get; set; }
        public bool HasStarted => ExpireTime > 0;
    }

    /// <summary>The offer that started last; empty before the first.</summary>
    [JsonProperty] public string ActiveLimitedTimeOfferId { get; set; } = "";

    [JsonProperty] public Dictionary<string, LimitedTimeOfferData> LimitedTimeOfferSaveInfo { get; } = [];

    public LimitedTimeOfferData GetLimitedTimeOfferSaveData(string offerId)
    {
        if (!LimitedTimeOfferSaveInfo.TryGetValue(offerId, out var offer)) LimitedTimeOfferSaveInfo[offerId] = offer = new();
        return offer;
    }
}
