using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>The part of the game's settings that the server's own rules read. The game's classes explain each setting.</summary>
sealed record ServerSettings(
    int MaxMatch3Level, bool DebugToolsEnabled, List<float> SCPurchaseCostModifier, LivesSettings LivesSettings,
    Match3Settings Match3Settings, EndlessModeSettings EndlessModeSettings, DailyRewardSettings DailyRewardSettings,
    PiggyBankSettings PiggyBankSettings, PreWarmerSettings PreWarmerSettings, EnvironmentSettings EnvironmentSettings,
    GoalSettings GoalSettings, NarrativeSettings NarrativeSettings, EventSettings ProgressionEventSettings);

sealed record LivesSettings(int RechargeLivesCost, int GiftLifeToFriendRechargeTime, int GiftLifeNotificationLiveSeconds);

sealed record Match3Settings(List<ContinueSettings> ContinueCosts, List<RemoteLevel>? RemoteLevels = null);

sealed record ContinueSettings(int ContinueCost);

sealed record RemoteLevel(string DownloadPath);

sealed record EndlessModeSettings(int BaseCrowns, int CrownsPerRemainingAttempt, int MaxCrowns);

sealed record DailyRewardSettings(
    List<Reward> Rewards, List<Reward> MilestoneRewards, int InStoreDailyRewardAmount, int StoreRewardAdRechargeTime);

sealed record PiggyBankSettings(int EarnedPerLevel, int MaxCapacity_b, int MinPurchasable_b, int EnabledFromLevel, int CooldownLevelsCount);

sealed record PreWarmerSettings(int EnabledFromLevel, int PreWarmerCreditsAmount);

sealed record EnvironmentSettings(List<Apartment> ApartmentsSettings, List<Room> RoomsSettings);

enum ApartmentType
{
    Level1 = 0,
    Level1_Premium = 1,
    Level2 = 2,
}

sealed record Apartment(ApartmentType ApartmentType, int Cost, List<string> DefaultItems);

enum RoomType
{
    Home = 0,
    Office = 1,
}

/// <param name="EnvironmentID">The index among the rooms of its type, from 0.</param>
sealed record Room(RoomType EnvironmentType, int EnvironmentID)
{
    /// <summary>The member of the saved customisation that lists the room's furniture: "HomeItems", "Office02Items".</summary>
    public string SavedMap => EnvironmentID == 0 ? $"{EnvironmentType}Items" : $"{EnvironmentType}{EnvironmentID + 1:00}Items";
}

sealed record GoalSettings(List<GoalGenerator> Generators, int MaxGoalPoints, List<GoalPrize> Prizes);

sealed record GoalGenerator(string Address, GoalTerms Settings);

sealed record GoalTerms(string Category, bool ResetsDaily, int RewardGoalPoints, int RewardCash, int RewardCredits = 0);

/// <param name="Prizes">One of them is drawn for each round.</param>
sealed record GoalPrize(int PointsToWin, List<string> Prizes);

sealed record NarrativeSettings(List<ChapterSettings> Chapters, float ChapterCostReductionMultiplier, List<int> ReputationRanks);

sealed record ChapterSettings(int UnlockCost);

enum RewardType
{
    Currency = 0,
    Item = 1,
    CharacterStyle = 2,
}

sealed record Reward(RewardType Type, string Id, int Amount, string? BackendID = null)
{
    /// <summary>The currency or item to grant. A style that isn't in the catalogue needn't be granted.</summary>
    public string? GrantedId => Type != RewardType.CharacterStyle ? Id : string.IsNullOrEmpty(BackendID) ? null : BackendID;

    /// <summary>Reads a reward from a call's arguments.</summary>
    public static Reward From(Arguments sent) =>
        new(TypeOf(sent.Json["Type"]), sent.Text("Id"), sent.Number("Amount"), sent.OptionalText("BackendID"));

    /// <summary>Reads the reward in a letter; null if there is none.</summary>
    public static Reward? Read(JObject? data) =>
        data?.Text("Id") is { } id ? new(TypeOf(data["Type"]), id, data.Int("Amount"), data.Text("BackendID")) : null;

    public void Grant(Inventory inventory, int times = 1)
    {
        if (GrantedId is { } id) inventory.Grant(id, checked(Amount * times));
    }

    static RewardType TypeOf(JToken? type) => Enum.TryParse(type?.ToString(), ignoreCase: true, out RewardType known) ? known : default;
}
