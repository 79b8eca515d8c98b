using Newtonsoft.Json;
using Veyra.Core;
using Veyra.Server;
using static Veyra.Core.ProgressionEventSettings;

namespace Veyra.LiveEvents;

/// <summary>
/// The chest of the season pass: a free track, a premium one and, after their last tier, a grand prize that can be won repeatedly.
/// </summary>
public sealed class SeasonPassChestData : EventChestData, ISeasonPassChestData
{
    public const string StandardTrack = "Standard", PremiumTrack = "Premium";

    /// <summary>The highest premium tier that was claimed, from 0.</summary>
    [JsonProperty] public int PremiumCurrentClaim = -1;

    [JsonProperty] public int GrandPrizesClaimed;

    [JsonProperty] public bool PremiumActivated { get; set; }

    public new SeasonPassEvent? EventSettings => base.EventSettings as SeasonPassEvent;

    public IReadOnlyList<ProgressionEventTier> PremiumTiers => (IReadOnlyList<ProgressionEventTier>?)EventSettings?.PremiumEventTiers ?? [];

    public override int Points => ServerService.User.CoreData.SeasonPassPoints;

    /// <summary>Only by time: there is always another grand prize to win.</summary>
    public override bool ShouldEventEnd => IsEventActive && IsEventOver;

    /// <summary>Premium tiers that were reached but not claimed, with or without the premium pass.</summary>
    public int PotentialPremiumRewards => CountUnclaimed(PremiumTiers, PremiumCurrentClaim);

    /// <summary>After the last tier, the tram goes on from one grand prize to the next.</summary>
    public override (int From, int To) CurrentStretch => EventSettings is { GrandPrize: not null } && Points >= PointsFor(Tiers[^1])
        ? (UnlockedGrandPrizeTierCount is > 0 and var won ? PointsForGrandPrize(won - 1) : PointsFor(Tiers[^1]),
            PointsForGrandPrize(UnlockedGrandPrizeTierCount))
        : (PreviousEventTier?.RequiredLevelPoints ?? 0, base.CurrentStretch.To);

    /// <summary>How many times the grand prize has been reached, with or without the premium pass.</summary>
    public int UnlockedGrandPrizeTierCount
    {
        get
        {
            if (EventSettings is not { GrandPrize: not null } settings || Points < PointsForGrandPrize(0)) return 0;
            return settings.GrandPrizeRepeatPoints > 0 ? 1 + (Points - PointsForGrandPrize(0)) / settings.GrandPrizeRepeatPoints : 1;
        }
    }

    public override IEnumerable<ProgressionEventTier> ClaimedTiers =>
        base.ClaimedTiers.Concat(PremiumTiers.Take(PremiumCurrentClaim + 1));

    public override int UnclaimedRewardCount =>
        base.UnclaimedRewardCount + (PremiumActivated ? PotentialPremiumRewards + UnclaimedGrandPrizes : 0);

    int UnclaimedGrandPrizes => Math.Max(UnlockedGrandPrizeTierCount - GrandPrizesClaimed, 0);

    /// <summary>The total needed for the next grand prize, after it was reached this many times before.</summary>
    public int PointsForGrandPrize(int timesBefore) => EventSettings is { GrandPrize: { } prize } settings && Tiers.Count > 0
        ? PointsFor(Tiers[^1]) + prize.RequiredLevelPoints + timesBefore * settings.GrandPrizeRepeatPoints
        : int.MaxValue;

    protected override IEnumerable<Prize> UnclaimedPrizes()
    {
        var free = UnclaimedOf(Tiers, ProgressionEventCurrentClaim, StandardTrack);
        if (!PremiumActivated) return free;
        var grand = Enumerable.Range(PremiumTiers.Count + GrandPrizesClaimed, UnclaimedGrandPrizes)
            .Select(index => new Prize(index, EventSettings!.GrandPrize!, PremiumTrack));
        return [.. free, .. UnclaimedOf(PremiumTiers, PremiumCurrentClaim, PremiumTrack), .. grand];
    }

    protected override Action NoteAllAsClaimed()
    {
        var before = (PremiumCurrentClaim, GrandPrizesClaimed);
        if (PremiumActivated)
        {
            PremiumCurrentClaim += PotentialPremiumRewards;
            GrandPrizesClaimed += UnclaimedGrandPrizes;
        }
        return base.NoteAllAsClaimed() + (() => (PremiumCurrentClaim, GrandPrizesClaimed) = before);
    }
}
