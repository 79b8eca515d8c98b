using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Tutorial;
using static Veyra.Core.ProgressionEventSettings;

namespace Veyra.UI;

/// <summary>
/// The season pass as a tram line: first class above it, the free ride below, and a last stop that pays again and again.
/// </summary>
public sealed class PNL_SeasonPass_Popup : EventPopup
{
    /// <summary>Seconds between one lock falling and the next.</summary>
    const float UnlockStagger = 0.1f;

    const float RollSeconds = 0.6f;

    /// <summary>How many passed stops stay in view.</summary>
    const int StopsBehindTram = 3;

    [Authored] SceneObject stopTemplate = null!, stopParent = null!;
    [Authored] ScrollView line = null!;
    [Authored] RectTransform tram = null!, travelled = null!;
    [Authored] UILocLabelBase summary = null!;
    [Authored] PriceTag buyButton = null!;
    [Authored] Transform punch = null!;
    [Authored] TramStopPrize grandPrize = null!;
    [Authored] UILocLabelBase grandPrizeRule = null!;

    /// <summary>The distance between stops. The line starts the same distance before its first stop.</summary>
    [Authored] float pitch = 0;

    readonly List<TramStop> tramStops = [];
    List<int> stops = [];
    Tween rolling;

    /// <summary>How many stops lie behind the tram.</summary>
    int tramGap;

    /// <summary>Follows the purchase with a delay, so that the player sees the locks fall.</summary>
    bool showsPremium;

    protected override string Kind => ProgressionEventService.SeasonPass;

    static SeasonPassChestData Pass => Events.SeasonPassChestData;
    static FTUEService Lessons => Service.Get<FTUEService>();

    public void UI_BuyPremium() => UIPanelService.GetPanel<PNL_SeasonPassIntroPurchase>().Open("SeasonPass");

    public void UI_HowDoesItWork() => UIPanelService.GetPanel(UIPopupIds.SeasonPassHowDoesItWork).ShowPopupOnTopAsync().Forget();

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        EventManager.Listen<ShowStorePurchasesScreen>(OnPurchased);
    }

    protected override void OnShown() => Teach().Forget();

    protected override void OnTurnOff()
    {
        base.OnTurnOff();
        EventManager.RemoveListener<ShowStorePurchasesScreen>(OnPurchased);
    }

    protected override void Build()
    {
        var tiers = Pass.ProgressionEventTiers;
        stops = tiers.ConvertAll(Pass.PointsFor);
        showsPremium = Pass.PremiumActivated;
        tramStops.Fill(tiers.Count, stopTemplate, stopParent);
        for (int i = 0; i < tiers.Count; i++) tramStops[i].Show(tiers[i], Pass.PremiumTiers.ElementAtOrDefault(i), stops[i]);
        line.Content.SetSize(0, (tiers.Count + 1) * pitch);
        var settings = Pass.EventSettings!;
        grandPrize.Show(settings.GrandPrize);
        grandPrizeRule.SetSubstituteStrings($"{settings.GrandPrizeRepeatPoints}");
        buyButton.SetWords("SeasonPass_Buy", PNL_SeasonPassIntroPurchase.PriceText);
    }

    protected override void Draw(float reached, bool isSeen)
    {
        for (int i = 0; i < stops.Count; i++)
        {
            bool isReached = stops[i] <= reached;
            tramStops[i].SetReached(isReached, isSeen);
            tramStops[i].Free.SetState(StateOf(i, Pass.ProgressionEventCurrentClaim, isReached), isSeen);
            tramStops[i].Premium.SetState(StateOf(i, Pass.PremiumCurrentClaim, isReached && showsPremium), isSeen);
            if (!isSeen) tramStops[i].Premium.SetLocked(!showsPremium);
        }
        bool grandWaits = showsPremium && Pass.UnlockedGrandPrizeTierCount > Pass.GrandPrizesClaimed;
        grandPrize.SetState(grandWaits ? PrizeState.Ready : PrizeState.Waiting, isSeen);
        if (!isSeen) grandPrize.SetLocked(!showsPremium);
        punch.Object.SetActive(showsPremium);
        buyButton.Object.SetActive(!Pass.PremiumActivated && !Pass.IsEventOver);
        MoveTram(reached, isSeen);
        int points = (int)reached;
        int next = stops.FirstOrDefault(stop => stop > points, Pass.PointsForGrandPrize(Pass.UnlockedGrandPrizeTierCount));
        summary.Set(new LocID(next == int.MaxValue ? "SeasonPass_Points" : "SeasonPass_Summary"), [$"{points}", $"{next - points}"]);
    }

    /// <summary>It stands halfway between two stops, where it hides no number, and moves on when it passes one.</summary>
    void MoveTram(float points, bool isSeen)
    {
        int passed = (int)StopsPassed(stops, points);
        if (isSeen && passed == tramGap) return;
        tramGap = passed;
        rolling.Kill();
        float x = (passed + 0.5f) * pitch;
        if (isSeen) rolling = Tween.To(() => tram.AnchoredPosition.X, PlaceTram, x, RollSeconds).WithEase(Ease.OutQuad).WithOwner(this);
        else PlaceTram(x);
    }

    void PlaceTram(float x)
    {
        tram.AnchoredPosition = tram.AnchoredPosition with { X = x };
        travelled.SetSize(0, x);
        float farthest = Math.Max(line.Content.Size.X - line.Object.Rect!.Size.X, 0);
        line.Content.AnchoredPosition = new Vector2(-Math.Clamp(x - StopsBehindTram * pitch, 0, farthest), 0);
    }

    void OnPurchased(object sender, ShowStorePurchasesScreen purchase) => ShowPremiumPurchased().Forget();

    async Task ShowPremiumPurchased()
    {
        await Wait.NextFrame(Lifetime);
        await Wait.Until(() => IsPanelClosed || ModalPanel.Top == GetComponent<ModalPanel>(), Lifetime);
        if (IsPanelClosed || showsPremium || !Pass.PremiumActivated) return;
        showsPremium = true;
        Refresh();
        Audio.Play("Event_TicketPunched");
        punch.LocalScale = new(2.2f);
        await punch.TweenScale(1, 0.16f).WithEase(Ease.InQuad);
        for (int i = 0; i < stops.Count; i++) tramStops[i].Premium.DropLock(i * UnlockStagger);
        grandPrize.DropLock(stops.Count * UnlockStagger);
    }

    /// <summary>The first lesson lasts at least as long as the points grow.</summary>
    async Task Teach()
    {
        var first = TeachIfOpen(FTUESectionId.SeasonPass_2);
        await Wait.While(() => IsGrowing && !first.IsCompleted, Lifetime);
        WaitCustomTrigger_FTUEStep.TriggerIfSection(FTUESectionId.SeasonPass_2);
        await first;
        await TeachIfOpen(FTUESectionId.SeasonPass_3);
        await TeachIfOpen(FTUESectionId.SeasonPass_4);
    }

    /// <summary>The pass may have been closed, and even reopened, while the previous lesson was being saved.</summary>
    Task TeachIfOpen(FTUESectionId lesson) =>
        CurrentState == PanelOnState && !Lessons.FTUEActive ? Lessons.RunFTUE(lesson, false, true) : Task.CompletedTask;
}

/// <summary>One stop of the line, with its two prizes.</summary>
public sealed class TramStop : Component
{
    [Authored] EventStop stop = null!;
    [Authored] TramStopPrize free = null!, premium = null!;
    [Authored] Shape post = null!;
    [Authored] Color behindColour = Color.White, aheadColour = Color.White;

    public TramStopPrize Free => free;
    public TramStopPrize Premium => premium;

    public void Show(ProgressionEventTier free, ProgressionEventTier? premium, int points)
    {
        stop.Show(points);
        this.free.Show(free);
        this.premium.Show(premium);
    }

    public void SetReached(bool isReached, bool isSeen)
    {
        stop.SetReached(isReached, isSeen);
        post.Color = isReached ? behindColour : aheadColour;
    }
}

/// <summary>A prize of the pass in its slot, which is brass while the prize is ready.</summary>
public sealed class TramStopPrize : Component
{
    const float DropSeconds = 0.45f, DropHeight = 160;

    [Authored] EventPrize prize = null!;
    [Authored] SceneObject readyLook = null!;
    [Authored] Image padlock = null!;

    Tween dropping;

    /// <param name="tier">Null leaves its place empty.</param>
    public void Show(ProgressionEventTier? tier)
    {
        Object.SetActive(tier is not null);
        if (tier is not null) prize.Show(tier);
    }

    public void SetState(PrizeState state, bool isSeen)
    {
        prize.SetState(state, isSeen);
        readyLook.SetActive(state == PrizeState.Ready);
    }

    public void SetLocked(bool isLocked)
    {
        dropping.Kill();
        Fall(isLocked ? 0 : 1);
    }

    public void DropLock(float delay) =>
        dropping = Tween.To(() => 0f, Fall, 1f, DropSeconds).WithDelay(delay).WithEase(Ease.InQuad).WithOwner(this);

    void Fall(float share)
    {
        padlock.Object.SetActive(share < 1);
        padlock.Color = Color.White.WithAlpha(1 - share * share);
        padlock.Object.Rect!.AnchoredPosition = new(0, -share * DropHeight);
        padlock.Transform.LocalAngles = new(0, 0, -40 * share);
    }
}
