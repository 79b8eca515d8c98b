using System.Globalization;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Match3;

namespace Veyra.UI;

/// <summary>
/// What the popups of all live events share: the time that is left, a way to the prizes or to a level, and points that grow from where the
/// player last saw them.
/// </summary>
public abstract class EventPopup : UIPanel_Popup_Validated
{
    /// <summary>Seconds before points begin to grow, for each tier that they pass, and in all.</summary>
    const float GrowthDelay = 0.5f, GrowthPerTier = 0.6f, LongestGrowth = 3;

    [Authored] UI_TimerDisplay timer = null!;
    [Authored] SceneObject overMark = null!, claimButton = null!;

    /// <summary>The green way to a level, and the plain one that stands beside a prize to be taken.</summary>
    [Authored] SceneObject playButton = null!;
    [Authored] SceneObject? secondPlayButton = null;

    readonly PressGuard guard = new();
    Tween growing;
    float shownPoints;

    protected static ProgressionEventService Events => Service.Get<ProgressionEventService>();

    /// <summary>As the service names it.</summary>
    protected abstract string Kind { get; }

    protected EventChestData Chest => Events.ProgressionChestDatas[Kind];

    protected bool IsGrowing => growing.IsActive;

    protected virtual bool MayClaim => Chest.UnclaimedRewardCount > 0;

    string SeenKey => $"{Kind}SeenPoints";

    /// <summary>Tells one run of the event from the next.</summary>
    string RunName => Chest.ProgressionEventEndTime.Ticks.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// How far these points are along stops that stand evenly apart: 0 at the start, 1 at the first stop, 2 at the second.
    /// </summary>
    public static float StopsPassed(IReadOnlyList<int> stops, float points)
    {
        int reached = 0;
        while (reached < stops.Count && stops[reached] <= points) reached++;
        if (reached == stops.Count) return reached;
        int from = reached > 0 ? stops[reached - 1] : 0;
        return reached + (points - from) / (stops[reached] - from);
    }

    public virtual void UI_Claim() => guard.Run(async () =>
    {
        growing.Complete();
        await AsyncCall.TryOrSay(LevelServices.LevelFlow.SaveAfterResults(ClaimPrizes), "Payment_Refused");
        Refresh();
    });

    public void UI_Play() => guard.Run(async () =>
    {
        if (PNL_Hub.IsChangingState) return;
        await PNL_Hub.WaitButtonAnimation();
        UI_ClosePopup_Confirm();
        PNL_Hub.IsChangingState = PNL_Hub.PlayMatch3(this, true);
    });

    /// <summary>Puts their money into the purses at once. Over a level's win, the fee below takes in whatever else is paid.</summary>
    async Task ClaimPrizes()
    {
        using var money = new MoneyOnItsWay();
        await Chest.ClaimRewards(Kind, true);
        money.LandAll();
    }

    /// <summary>Lays out the event's tiers.</summary>
    protected abstract void Build();

    /// <summary>Shows everything as it is at so many points.</summary>
    /// <param name="isSeen">Whether the player watches it change, so that changes may move and sound.</param>
    protected abstract void Draw(float points, bool isSeen);

    protected override void OnInit_Validated()
    {
        EventManager.Listen<UserDataUpdatedEvent>(Refresh, this);
        timer.SetCompleteCallback(Refresh);
    }

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        // The ribbon needs the room that the stars and the settings would take.
        PNL_Currency.Borrow(this, new() { Lives = true, Coins = true, CoinTokens = true });
        growing.Kill();
        if (Chest.EventSettings is null) return;
        Build();
        timer.SetEndTime(Chest.ProgressionEventEndTime, Chest.IsEventOver);
        int points = Chest.Points;
        shownPoints = Math.Min(ReadSeenPoints(), points);
        Preferences.SetText(SeenKey, $"{RunName} {points}");
        Draw(shownPoints, isSeen: false);
        ShowButtons();
        if (shownPoints == points) return;
        List<int> stops = Chest.ProgressionEventTiers.ConvertAll(Chest.PointsFor);
        float tiers = StopsPassed(stops, points) - StopsPassed(stops, shownPoints);
        float seconds = Math.Clamp(tiers * GrowthPerTier, GrowthPerTier, LongestGrowth);
        growing = Tween.To(() => shownPoints, grown => Draw(shownPoints = grown, isSeen: true), (float)points, seconds)
            .WithDelay(GrowthDelay).WithEase(Ease.InOutSine).WithOwner(this);
    }

    protected override void OnTurnOff() => growing.Kill();

    protected void Refresh()
    {
        if (IsDestroyed || IsPanelClosed || Chest.EventSettings is null) return;
        if (!IsGrowing) shownPoints = Chest.Points;
        Draw(shownPoints, isSeen: true);
        ShowButtons();
    }

    /// <param name="claim">The highest tier of its track that was claimed.</param>
    protected static PrizeState StateOf(int tier, int claim, bool isReached) =>
        tier <= claim ? PrizeState.Taken : isReached ? PrizeState.Ready : PrizeState.Waiting;

    int ReadSeenPoints() =>
        Preferences.GetText(SeenKey).Split(' ') is [var run, var text] && run == RunName && int.TryParse(text, out int seen) ? seen : 0;

    void ShowButtons()
    {
        // Before a level, the popup lies over the level's own way to play.
        bool mayPlay = !Chest.IsEventOver && FSM_HubWorld.InMainMenu, hasPrizes = MayClaim;
        claimButton.SetActive(hasPrizes);
        playButton.SetActive(mayPlay && !hasPrizes);
        secondPlayButton.OrNull()?.SetActive(mayPlay && hasPrizes);
        timer.Object.SetActive(!Chest.IsEventOver);
        overMark.SetActive(Chest.IsEventOver);
    }
}
