using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.Tutorial;
using static Veyra.CharacterCreator.HeadShotRenderService;

namespace Veyra.UI;

/// <summary>
/// The card with the player's head, name and rank. Several screens share it, and it stays until the last one releases it. Reputation
/// earned elsewhere appears only when the home screen plays the gain.
/// </summary>
public sealed class PNL_PlayerInfoCard : UIPanel_Validated
{
    /// <summary>In the lesson order that teaches decorating early, a gain just before this level leads to the task list.</summary>
    const int OpenTaskMenuLevel = 4;

    /// <summary>How fast the bar catches up with the points that have arrived: the share of the gap that it closes per second.</summary>
    const float ChaseRate = 5;

    [Authored] Label reputationRankLabel = null!, playerNameLabel = null!;
    [Authored] Image playerHeadshotPicture = null!;
    [Authored] ProgressBar progressBar = null!;
    [Authored] UILocLabelBase progressLabel = null!;
    [Authored] Transform rankBadge = null!;

    readonly HashSet<string> showIDs = [];
    int showCount, hideFrames;
    bool hiding;

    /// <summary>The reputation shown, which lags behind the player's.</summary>
    int lastReputation;

    /// <summary>The bar stays full until the next rank has been claimed.</summary>
    int shownRank;

    CancellationTokenSource? cancellationTokenSource;

    public static PNL_PlayerInfoCard Instance => Service.Get<UIPanelService>().GetPanel<PNL_PlayerInfoCard>(UIPanelIds.ReputationCard);

    public static bool IsInMainHub => GameFSM.FSM.CurrentStatePath == "HubWorld.MainMenu";

    public bool IsAnimatingRewards => cancellationTokenSource is not null;

    /// <summary>Where gained reputation flies to.</summary>
    public Transform SliderTransform => progressBar.Transform;

    static int Reputation => ServerService.User.CoreData.Reputation;
    static NarrativeSettings Ranks => DecorationTasks.Ranks;
    static FTUEService Lessons => Service.Get<FTUEService>();

    /// <summary>Whether the game was closed before the first rank was claimed. The lessons of the room wait for that.</summary>
    static bool OwesFirstRank =>
        Ranks.GetRankFromReputation(Reputation) == 1 && Lessons.FTUEEnabled && !Lessons.HasCompletedFTUE(FTUESectionId.ReputationEarned2);

    /// <param name="showID">Repeated calls with the same id count once.</param>
    public static void IncrementalShow(string? showID = null)
    {
        var card = Instance;
        if (card.IsPanelClosed || card.CurrentState == PanelTurningOffState) card.UIPanelService.Show(card.PanelId);
        if (showID is null || card.showIDs.Add(showID)) card.showCount++;
    }

    public static void DecrementalHide(string? showID = null)
    {
        var card = Instance;
        if ((showID is null || card.showIDs.Remove(showID)) && card.showCount > 0) card.showCount--;
        if (card.showCount == 0 && card.showIDs.Count == 0) card.DelayHide().Forget();
    }

    /// <summary>
    /// Shows the reputation gained since the last time. A new rank has to be claimed before the home screen responds again.
    /// </summary>
    public static Task PlayRewardsAnimation() => Instance.PlayGain();

    public void UI_OpenReputationPopup()
    {
        if (IsAnimatingRewards) return;
        string screen = IsInMainHub ? "homeScreen" : PNL_EnvironmentDecorations.ScreenName;
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = screen, ButtonId = "reputation_widget" });
        UIPanelService.GetPopup(UIPopupIds.ReputationPopup).ShowPopupOnTop();
    }

    /// <summary>Makes the bar jump to its end.</summary>
    public void CancelPlayRewardsAnimation() => cancellationTokenSource?.Cancel();

    public void UpdateProgressBar(bool updateRankLabel)
    {
        if (updateRankLabel)
        {
            shownRank = Ranks.GetRankFromReputation(lastReputation);
            reputationRankLabel.Text = $"{shownRank + 1}";
        }
        int low = Ranks.GetReputationFromRank(shownRank), high = Ranks.GetReputationFromRank(shownRank + 1);
        bool isTopRank = low == high;
        progressBar.Show(isTopRank ? 1 : lastReputation - low, isTopRank ? 1 : high - low);
        progressLabel.Set(isTopRank ? "Reputation_Top" : "Reputation_ToGo", [$"{Math.Max(high - lastReputation, 0)}"]);
    }

    protected override void OnInit_Validated()
    {
        lastReputation = OwesFirstRank ? 0 : Reputation;
        ServerService.OnReFetch += ReFetch;
        EventManager.Listen<IHeadShotsChanged>(SetupHeadshotTexture, this);
    }

    protected override void OnTurnOn()
    {
        Transform.SetAsLastSibling();
        UpdateProgressBar(true);
        playerNameLabel.Text = ServerService.User.CoreData.FullName;
        SetupHeadshotTexture();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        ServerService.OnReFetch -= ReFetch;
    }

    static bool Refuse() => false;

    void OnButtonClicked(object sender, UIButtonClickedEvent clicked) => CancelPlayRewardsAnimation();

    Task ReFetch()
    {
        CatchUp();
        return Task.CompletedTask;
    }

    void CatchUp()
    {
        lastReputation = Reputation;
        UpdateProgressBar(true);
    }

    void SetupHeadshotTexture()
    {
        playerHeadshotPicture.Sprite = Service.Get<HeadShotRenderService>().HeadshotSprites.GetValueOrDefault(HeadshotType.Idle);
        playerHeadshotPicture.Object.SetActive(playerHeadshotPicture.Sprite != null);
    }

    /// <summary>Waits a frame, so that the card doesn't flicker when one screen hands it to the next.</summary>
    async Task DelayHide()
    {
        hideFrames = 1;
        if (hiding) return;
        hiding = true;
        while (hideFrames-- > 0) await Wait.NextFrame();
        hiding = false;
        if (showCount == 0 && !IsDestroyed) UIPanelService.Hide(PanelId);
    }

    async Task PlayGain()
    {
        if (IsAnimatingRewards) return;
        int reputation = Reputation;
        int lastRank = Ranks.GetRankFromReputation(lastReputation), newRank = Ranks.GetRankFromReputation(reputation);
        if (lastRank != newRank)
        {
            EventManager.Fire(this, new ReputationRankUpEvent
            {
                AvailableDecoTasks = DecorationTasks.OpenCount,
                CurrentMatch3Level = ServerService.User.CurrentMatch3Level,
                ReputationRank = newRank,
            });
        }
        if (reputation <= lastReputation)
        {
            CatchUp();
            return;
        }
        using var source = cancellationTokenSource = CancellationTokenSource.CreateLinkedTokenSource(Lifetime);
        EventManager.Listen<UIButtonClickedEvent>(OnButtonClicked);
        try
        {
            if (lastRank != newRank) await PlayRankUp(reputation, lastRank, source.Token);
            else await PlayGainWithinRank(reputation, source.Token);
        }
        finally
        {
            EventManager.RemoveListener<UIButtonClickedEvent>(OnButtonClicked);
            cancellationTokenSource = null;
            if (!IsDestroyed) CatchUp();
        }
    }

    async Task WaitUncovered() => await Wait.While(() => Service.Get<ILoadingTransitionService>().IsCovering, Lifetime);

    async Task PlayGainWithinRank(int reputation, CancellationToken skipped)
    {
        await WaitUncovered();
        await Fill(reputation, skipped);
        WaitCustomTrigger_FTUEStep.TriggerIfSection(FTUESectionId.ReputationEarned1);
        bool leadsToTasks = ServerService.User.CurrentMatch3Level == OpenTaskMenuLevel
            && Service.Get<IRemoteConfigService>().RemoteConfigValueEquals("decoration_ftue_order", true, false);
        if (leadsToTasks) GameFSM.FSM.ChangeState(FSM_TaskMenu.StateName);
    }

    async Task PlayRankUp(int reputation, int lastRank, CancellationToken skipped)
    {
        var (hub, purses) = (PNL_Hub.HubInstance, PNL_Currency.Instance);
        hub.ShouldBeInteractable += Refuse;
        try
        {
            await WaitUncovered();
            purses.SetInteractable(false);
            Lessons.RunFTUE(FTUESectionId.ReputationEarned1, false, true, false).Forget();
            await Fill(reputation, skipped);
            WaitCustomTrigger_FTUEStep.TriggerIfSection(FTUESectionId.ReputationEarned1);
            await Wait.While(() => Lessons.ActiveFTUE == FTUESectionId.ReputationEarned1, Lifetime);
            await UIPanelService.GetPanel<PNL_Popup_RankUp>().Show(lastRank, Ranks.GetRankFromReputation(reputation));
            UpdateProgressBar(true);
            _ = rankBadge.PunchScale(new(0.35f, 0.35f, 0), 0.5f, vibrato: 6);
            EventManager.Fire("ReputationRankUp", this);
        }
        finally
        {
            hub.ShouldBeInteractable -= Refuse;
            purses.OrNull()?.SetInteractable(true);
        }
    }

    /// <summary>Points fly from the home screen to the bar, which catches up with those that have arrived.</summary>
    async Task Fill(int reputation, CancellationToken skipped)
    {
        int before = lastReputation, arrived = before;
        void Arrive(int count, int of) => arrived = (int)float.Lerp(before, reputation, Math.Clamp((float)count / of, 0, 1));

        var flight = PNL_Hub.HubInstance.ShowReputationFlyout(Arrive, reputation - before, skipped);
        while (lastReputation < reputation && !skipped.IsCancellationRequested)
        {
            await Wait.NextFrame(Lifetime);
            if (flight.IsCompleted) arrived = reputation;
            if (lastReputation >= arrived) continue;
            float chased = float.Lerp(lastReputation, arrived, Math.Min(Clock.DeltaTime * ChaseRate, 1));
            lastReputation = Math.Max(lastReputation + 1, (int)chased);
            UpdateProgressBar(false);
            EventManager.Fire("ReputationIncreaseFlyoutTick", this);
        }
        await flight;
        lastReputation = reputation;
        UpdateProgressBar(false);
    }
}
