using Larkspur.Events;
using Newtonsoft.Json;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using static Veyra.Core.ProgressionEventSettings;

namespace Veyra.LiveEvents;

/// <summary>
/// The player's progress in one kind of live event. The server writes it, and each answer that changes it brings a new object: get the
/// chest from the service each time, and don't keep it. This class itself is the chest of the event that counts wins.
/// </summary>
[JsonObject(MemberSerialization.OptIn)]
public class EventChestData
{
    /// <summary>Null between two events.</summary>
    [JsonProperty] public string? ProgressionEventID;

    /// <summary>The highest tier that was claimed, from 0.</summary>
    [JsonProperty] public int ProgressionEventCurrentClaim = -1;

    [JsonProperty] public DateTime ProgressionEventEndTime, ProgressionEventCooldownTime;

    /// <summary>Asks the home screen to open the event's popup.</summary>
    [JsonProperty] public bool ShowPopupFlag;

    /// <summary>Of this and all earlier events of the kind, oldest first.</summary>
    [JsonProperty] public List<EventDecoration> EarnedDecorations = [];

    /// <summary>A tier that was reached but not claimed yet.</summary>
    /// <param name="Track">"Standard" or "Premium" in an event that has two.</param>
    protected readonly record struct Prize(int Index, ProgressionEventTier Tier, string? Track = null);

    public ProgressionEvent? EventSettings => string.IsNullOrEmpty(ProgressionEventID)
        ? null
        : VeyraServerSettings.Settings.ProgressionEventSettings.FindEvent(ProgressionEventID);

    public List<ProgressionEventTier> ProgressionEventTiers => EventSettings?.ProgressionEventTiers
        ?? throw new InvalidOperationException($"Missing event settings for event {ProgressionEventID}");

    public bool IsEventActive => FeatureToggles.ProgressionEventsEnabled && !string.IsNullOrEmpty(ProgressionEventID);

    public TimeSpan EventRemainingTime => ProgressionEventEndTime - ServerService.Server.ServerTimeUTCNow;

    public bool IsEventOver => !IsEventActive || EventRemainingTime <= TimeSpan.Zero;

    /// <summary>Whether there is nothing left to win or to claim.</summary>
    public virtual bool ShouldEventEnd =>
        IsEventActive && (IsEventOver && UnclaimedRewardCount == 0 || Tiers.Count > 0 && ProgressionEventCurrentClaim >= Tiers.Count - 1);

    /// <summary>What the player has collected in this run.</summary>
    public virtual int Points => ServerService.User.CoreData.ProgressionEventLevelPoints;

    /// <summary>The first tier that isn't claimed, or the last.</summary>
    public int NextRewardID => Math.Clamp(ProgressionEventCurrentClaim + 1, 0, Math.Max(Tiers.Count - 1, 0));

    /// <summary>The first tier that isn't reached, or the last.</summary>
    public int CurrentEventTierNumber => Tiers.Count > 0
        ? Math.Min(CountReached(Tiers), Tiers.Count - 1)
        : throw new InvalidOperationException("Progression Event settings not configured!");

    public ProgressionEventTier? CurrentEventTier => Tiers.Count > 0 ? Tiers[CurrentEventTierNumber] : null;

    public ProgressionEventTier? PreviousEventTier =>
        Tiers.Count > 0 && CurrentEventTierNumber > 0 ? Tiers[CurrentEventTierNumber - 1] : null;

    /// <summary>The range that the home screen shows, up to the next prize or the last. Wins count from 0, as in a level.</summary>
    public virtual (int From, int To) CurrentStretch => (0, CurrentEventTier is { } next ? PointsFor(next) : 0);

    /// <summary>The tiers that this run has paid.</summary>
    public virtual IEnumerable<ProgressionEventTier> ClaimedTiers => Tiers.Take(ProgressionEventCurrentClaim + 1);

    public virtual int UnclaimedRewardCount => CountUnclaimed(Tiers, ProgressionEventCurrentClaim);

    /// <summary>Empty between two events, and for one that is no longer in the settings.</summary>
    protected IReadOnlyList<ProgressionEventTier> Tiers => (IReadOnlyList<ProgressionEventTier>?)EventSettings?.ProgressionEventTiers ?? [];

    /// <summary>The total at which a tier is reached.</summary>
    public virtual int PointsFor(ProgressionEventTier tier) => tier.RequiredLevelPoints;

    /// <summary>Claims every tier that is reached.</summary>
    /// <param name="deferredArgs">Receives the claim's arguments instead of a call being made: the caller sends them with its own.</param>
    public async Task ClaimRewards(string eventArchetype, bool showClaimRewardsPopup, Dictionary<string, object?>? deferredArgs = null)
    {
        var prizes = UnclaimedPrizes().ToList();
        if (prizes.Count == 0) return;
        var decorations = prizes.SelectMany(prize => prize.Tier.eventDecorations ?? []).ToList();

        var shown = new ShowProgressionEventRewards
        {
            bundleCodes = prizes.ConvertAll(prize => prize.Tier.BundleId),
            enviroItems = [.. decorations.Except(EarnedDecorations)],
            inventoryBefore = ServerService.User.Inventory,
        };

        // Noted before anything is awaited, so that a second press finds nothing to claim.
        var takeBack = NoteAllAsClaimed();
        var arguments = deferredArgs ?? [];
        arguments["eventArchetype"] = eventArchetype;
        try
        {
            if (deferredArgs is null) await CloudFunction.Run("Entity-ClaimEventRewards", arguments);
        }
        catch
        {
            takeBack();
            throw;
        }

        if (showClaimRewardsPopup) EventManager.Fire(this, shown);
        foreach (var (index, tier, track) in prizes)
        {
            EventManager.Fire(this, new ProgressionEventClaimedRewards
            {
                eventID = ProgressionEventID ?? "", claimedRewardID = index, claimedRewardItemID = tier.BundleId, rewardTrackID = track,
            });
        }
        if (decorations.Count > 0) EventManager.Fire(this, new HubWorld.RefreshEnvironmentItems());
    }

    protected virtual IEnumerable<Prize> UnclaimedPrizes() => UnclaimedOf(Tiers, ProgressionEventCurrentClaim, track: null);

    /// <returns>An action that undoes it.</returns>
    protected virtual Action NoteAllAsClaimed()
    {
        int before = ProgressionEventCurrentClaim;
        ProgressionEventCurrentClaim += CountUnclaimed(Tiers, before);
        return () => ProgressionEventCurrentClaim = before;
    }

    protected IEnumerable<Prize> UnclaimedOf(IReadOnlyList<ProgressionEventTier> tiers, int claim, string? track) =>
        Enumerable.Range(claim + 1, CountUnclaimed(tiers, claim)).Select(index => new Prize(index, tiers[index], track));

    protected int CountUnclaimed(IReadOnlyList<ProgressionEventTier> tiers, int claim) =>
        IsEventActive ? Math.Max(CountReached(tiers) - (claim + 1), 0) : 0;

    int CountReached(IReadOnlyList<ProgressionEventTier> tiers)
    {
        int reached = 0;
        while (reached < tiers.Count && PointsFor(tiers[reached]) <= Points) reached++;
        return reached;
    }
}
