using Newtonsoft.Json;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>Completed lessons, claimed daily rewards, and how the player prefers to swap tiles.</summary>
[JsonObject(MemberSerialization.OptIn)]
public sealed class UserSecondaryData : SafeSaveObject
{
    [JsonProperty] public List<FTUESectionId> completedFTUE = [];

    public override string ObjectId => SaveKeys.SecondaryData;
    public override UserDataStorageType StorageType => UserDataStorageType.SmallAndFast;

    [JsonProperty] public UserDailyReward DailyReward { get; set; } = new();

    /// <summary>Tiles are swapped by two taps, and not by a swipe.</summary>
    [JsonProperty] public bool Match3TapControlScheme { get; set; }
}

/// <summary>When the player last claimed each of the free daily rewards. The server keeps it.</summary>
public sealed class UserDailyReward
{
    public sealed record ReceivedReward
    {
        public RewardType Type { get; set; }
        public string Id { get; set; } = "";

        public static ReceivedReward FromReward(Reward reward) => new() { Type = reward.Type, Id = reward.Id };
    }

    public int NextRewardIndex { get; set; }
    public DateTime LastRewardClaimedUTC { get; set; }
    public ReceivedReward[] ClaimedRewards { get; set; } = [];
    public DateTime LastStoreRewardUTC { get; set; }
    public DateTime LastAdUTC { get; set; }

    /// <summary>Days claimed on the way to the milestones.</summary>
    public int DayAmt { get; set; }
}
