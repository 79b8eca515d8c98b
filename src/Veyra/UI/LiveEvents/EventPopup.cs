using System.Globalization;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Match3;

namespace Veyra.UI;

/// <summary>
/// Base of the popups for live events: the time left, buttons to claim prizes or play a level, and points that count up from
/// where the player last saw them.
/// </summary>
public abstract class EventPopup : UIPanel_Popup_Validated
{
    /// <summary>Seconds before the points start to grow, for each tier they pass, and at most in total.</summary>
    const float GrowthDelay = 0.5f, GrowthPerTier = 0.6f, LongestGrowth = 3;

    [Authored] UI_TimerDisplay timer = null!;
    [Authored] SceneObject overMark = null!, claimButton = null!;

    /// <summary>The green button to a level, and the plain one shown next to a claimable prize.</summary>
    [Authored] SceneObject playButton = null!;
    [Authored] SceneObject? secondPlayButton = null;

    readonly PressGuard guard = new();
    Tween growing;
    float shownPoints;

    protected static ProgressionEventService Events => Service.Get<ProgressionEventService>();

    /// <summary>The event's kind, as the service names it.</summary>
    protected abstract string Kind { get; }

    protected EventChestData Chest => Events.ProgressionChestDatas[Kind];

    protected bool IsGrowing => growing.IsActive;

    protected virtual bool MayClaim => Chest.UnclaimedRewardCount > 0;

    string SeenKey => $"{Kind}SeenPoints";

    /// <summary>Identifies one run of the event.</summary>
    string RunName => Chest.ProgressionEventEndTime.Ticks.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// How far these points reach along evenly spaced stops: 0 at the start, 1 at the first stop, 2 at the second.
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

    /// <summary>Puts their money into the purses at once. Over a won level, the fee below would otherwise include it.</summary>
    async Task ClaimPrizes()
    {
        using var money = new MoneyOnItsWay();
        await Chest.ClaimRewards(Kind, true);
        money.LandAll();
    }

    /// <summary>Lays out the event's tiers.</summary>
    protected abstract void Build();

    /// <summary>Draws everything as it is at this many points.</summary>
    /// <param name="isSeen">Whether the player is watching, so that changes are animated and heard.</param>
    protected abstract void Draw(float points, bool isSeen);

    protected override void OnInit_Validated()
    {
        EventManager.Listen<UserDataUpdatedEvent>(Refresh, this);
        timer.SetCompleteCallback(Refresh);
    }

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        // The ribbon needs the space that the stars and the settings button would take.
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

    /// <param name="claim">The highest claimed tier of its track.</param>
    protected static PrizeState StateOf(int tier, int claim, bool isReached) =>
        tier <= claim ? PrizeState.Taken : isReached ? PrizeState.Ready : PrizeState.Waiting;

    int ReadSeenPoints() =>
        Preferences.GetText(SeenKey).Split(' ') is [var run, var text] && run == RunName && int.TryParse(text, out int seen) ? seen : 0;

    void ShowButtons()
    {
        // Before a level, the screen below the popup has a play button of its own.
        bool mayPlay = !Chest.IsEventOver && FSM_HubWorld.InMainMenu, hasPrizes = MayClaim;
        claimButton.SetActive(hasPrizes);
        playButton.SetActive(mayPlay && !hasPrizes);
        secondPlayButton.OrNull()?.SetActive(mayPlay && hasPrizes);
        timer.Object.SetActive(!Chest.IsEventOver);
        overMark.SetActive(Chest.IsEventOver);
    }
}
