using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.DailyGoals;
using Veyra.Events;
using Veyra.LiveEvents;
using Veyra.Match3;
using Veyra.Scripts;
using Veyra.Progression;
using Veyra.Server;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>The home screen: the menu, the story and the next level, with any running events and offers.</summary>
public sealed class PNL_Hub : PNL_BaseHubScreen
{
    internal const string ScreenName = "homeScreen";

    const string LockId = "Hub";
    const int ButtonMilliseconds = 250, ReputationParticles = 50;

    [Authored] HubWorldButton mailButtonInfo = null!, stylesButtonInfo = null!, storeButton = null!;
    [Authored] HubWorldButton goalsButtonInfo = null!, decorationsButton = null!;
    [Authored] UI_SpeechBubble speechBubble = null!;
    [Authored] HubNarrativeProgressBar chapterBar = null!;
    [Authored] HubOffers offers = null!;
    [Authored] HubEvents events = null!;
    [Authored] FlyoutParticles reputationFlyoutParticles = new();
    [Authored] Label reputationAddedLabel = null!;
    [Authored] SceneObject reputationAddedContainer = null!;
    [Authored] MoneyFlight coinsFee = null!, creditsFee = null!;

    /// <summary>Tells developers about levels that failed to load.</summary>
    [Authored] Label? diagnostics;

    readonly List<Func<bool>> conditions = [];
    Task feesShown = Task.CompletedTask;

    /// <summary>The screen takes input only while all of these return true.</summary>
    public event Func<bool> ShouldBeInteractable { add => conditions.Add(value); remove => conditions.Remove(value); }

    public event Action? OnRefreshUI;

    public static PNL_Hub HubInstance => Panels.GetPanel<PNL_Hub>(UIPanelIds.HubWorldMenu);

    /// <summary>Whether a button on the home screen is changing the screen. It resets itself after two seconds.</summary>
    public static bool IsChangingState
    {
        get => UIStateTracker.IsLockedUIState(LockId);
        set
        {
            UIStateTracker.SetLockedUIState(LockId, false);
            if (value) UIStateTracker.SetLockedUIState(LockId, true);
        }
    }

    /// <summary>Where prizes for use in levels fly to.</summary>
    public Transform PlayButtonTransform => playButton.Transform;

    static UIPanelService Panels => Service.Get<UIPanelService>();
    static EndlessModeService Endless => Service.Get<EndlessModeService>();

    /// <summary>What every "Play" does: starts the next level, or says why there is none.</summary>
    /// <param name="allowEndless">Whether it leads to the competition once the levels have run out.</param>
    /// <returns>Whether it has started something.</returns>
    public static bool PlayMatch3(object sender, bool allowEndless = false)
    {
        if (!HubPlayButton.HasLevelsLeft)
        {
            bool competes = allowEndless && Endless.IsInCompetition;
            if (competes) HubInstance.UI_CompetitionButtonClicked();
            else Panels.GetPanel(UIPopupIds.PopupComingSoon).ShowPopupOnTop();
            return competes;
        }
        Endless.StartedEndlessMode = false;
        bool hasLives = ServerService.User.CoreData.Lives.HasLives;
        if (hasLives) EventManager.Fire(sender, new StartNextLevel());
        else EventManager.Fire(sender, new OutOfLives());
        return hasLives;
    }

    /// <summary>Lets a pressed button spring back before the screen changes, and blocks all other buttons meanwhile.</summary>
    public static async Task WaitButtonAnimation()
    {
        IsChangingState = true;
        UIStateTracker.CancelButtonPresses();
        await Wait.Milliseconds(ButtonMilliseconds);
    }

    public void UI_PlayButtonClicked()
    {
        if (IsChangingState) return;
        Clicked("home_playLevelButton");
        IsChangingState = PlayMatch3(this);
    }

    public void UI_MailboxButtonClicked() => Leave("home_social", async () =>
    {
        if (ServerService.User.DownloadingNotifications) await AsyncCall.Try(ServerService.User.WaitDownloadingNotifications());
        // The player may have moved on while slow letters were downloading.
        if (FSM_HubWorld.InMainMenu && ModalPanel.Top is null) await FSM_HubWorld.FSM.ChangeStateAsync("Mailbox");
    });

    public void UI_GoalsButtonClicked() => Leave("home_goals", () => FSM_HubWorld.FSM.ChangeStateAsync("Goals"));

    public void UI_PiggyBankClicked() => Leave("home_piggyBank", () => FSM_HubWorld.FSM.ChangeStateAsync("PiggyBank"));

    public void UI_StylesNavButtonPressed() => Leave("home_style", () => GameFSM.FSM.ChangeStateAsync("Style"));

    public void UI_StoreButtonClicked() => Leave("home_storeBottomButton", async () =>
    {
        var store = Panels.Show(UIPanelIds.Store);
        EventManager.Fire(this, new NavigatedToStoreEvent { SourceScreen = "HubWorld Header" });
        await Wait.Until(() => store.IsPanelClosed);
        IsChangingState = false;
    });

    public void UI_DecorationsButtonPressed()
    {
        if (IsChangingState) return;
        var tasks = Service.Get<TaskSystemService>().GetAllTasksForChapter(0, Narrative.NarrativeMode.CustomisationNarrative);
        int rank = ServerService.User.ReputationRank;
        EventManager.Fire(this, new UIButtonClickedExtraEvent
        {
            ScreenName = ScreenName,
            ButtonId = "home_decoration",
            AvailableDecoTasks = tasks.Count(task => task.CurrencyCost <= rank && !task.CheckIfHasBeenCompleted()),
            CurrentMatch3Level = ServerService.User.CurrentMatch3Level,
        });
        Leave(null, () => Service.Get<ILoadingTransitionService>().ShowLoadingTransition(
            () => FSM_HubWorld.FSM.ChangeStateAsync("EnvironmentCustomisation"),
            LoadingTransitionId.EnterDecoration, LoadingTransitionType.Rapid));
    }

    public void UI_CompetitionButtonClicked()
    {
        if (!Endless.IsInCompetition) return;
        Panels.GetPanel(UIPopupIds.CompetitionEvent).ShowPopupOnTop();
        Clicked("competition_button");
    }

    /// <summary>Flies reputation to the player's card.</summary>
    public async Task ShowReputationFlyout(FlyoutParticles.OnParticlesDestroyedDelegate? onReputation, int addedRep,
        CancellationToken cancellationToken = default)
    {
        reputationAddedLabel.Text = $"+ {addedRep}";
        reputationAddedContainer.SetActive(true);
        reputationFlyoutParticles.OnParticlesDestroyed = onReputation;
        reputationFlyoutParticles.EndTarget = PNL_PlayerInfoCard.Instance.SliderTransform;
        await reputationFlyoutParticles.SpawnFlyoutParticles(ReputationParticles, null, cancellationToken);
        EventManager.Fire("ReputationIncreaseFlyoutTick", this);
        reputationAddedContainer.SetActive(false);
    }

    /// <summary>Flies in the fees of all cases finished since the last visit, after any still on their way.</summary>
    public Task ShowFees()
    {
        return feesShown = After(feesShown);

        async Task After(Task earlier)
        {
            await Wait.Until(() => earlier.IsCompleted);
            using var fees = MoneyOnItsWay.TakeOver();
            await Task.WhenAll(coinsFee.Show(fees), creditsFee.Show(fees));
        }
    }

    public void RefreshUI()
    {
        if (!Object.ActiveInHierarchy) return;
        UpdateMatch3Button();
        UpdateMatch3PulseButton();
        UpdateMenu();
        UpdateDiagnostics();
        offers.Refresh();
        events.Refresh();
        speechBubble.RefreshUI();
        chapterBar.SetupProgressBar();
        OnRefreshUI?.Invoke();
    }

    internal static void Clicked(string buttonId) =>
        EventManager.Fire(HubInstance, new UIButtonClickedEvent { ScreenName = ScreenName, ButtonId = buttonId });

    protected override void OnInit_Validated()
    {
        EventManager.Listen<UserDataUpdatedEvent>(RefreshUI, this);
        EventManager.Listen<TaskCompletedEvent>(RefreshUI, this);
    }

    protected override void OnTurnOn()
    {
        Service.Get<ServerService.CatalogFilterService>().OverrideCatalog();
        PNL_PlayerInfoCard.IncrementalShow(nameof(PNL_Hub));
        RefreshUI();
        events.ShowNewSeasonPoints();
    }

    protected override void OnTurnOff() => PNL_PlayerInfoCard.DecrementalHide(nameof(PNL_Hub));

    protected override void Update()
    {
        bool takesInput = CurrentState is PanelOnState or PanelTurningOnState && !IsChangingState;
        for (int i = 0; takesInput && i < conditions.Count; i++) takesInput = conditions[i]();
        SetInteractable(takesInput);
    }

    void UpdateMenu()
    {
        bool hasMail = FeatureToggles.SocialFeaturesEnabled && FeatureToggles.SocialLoginEnabled && Says("MailboxEnabled");
        Show(mailButtonInfo, hasMail && Says("MailboxUnlocked"), "SocialNotifierEnabled");
        Show(stylesButtonInfo, Says("StylesUnlocked"), "ClothingNotifierEnabled");
        Show(storeButton, Says("ShopUnlocked"), "StoreNotifierEnabled");
        Show(goalsButtonInfo, Service.Get<GoalService>().GoalsEnabled, "GoalsNotifierEnabled", "GoalsUnlocked");
        Show(decorationsButton, Says("DecorationEnabled"), "DecorationNotifierEnabled", "DecorationUnlocked");

        static void Show(HubWorldButton button, bool isShown, string notifierGate, string? lockGate = null)
        {
            button.SetActive(isShown);
            if (!isShown) return;
            button.SetUnlocked(lockGate is null || Says(lockGate));
            button.SetNotifier(Says(notifierGate));
        }

        static bool Says(string gate) => EmbeddedScriptService.ExecuteCustom<bool>(gate);
    }

    void UpdateDiagnostics()
    {
        if (diagnostics == null) return;
        var levels = Service.Get<Match3LevelService>();
        var failures = levels.LoadFailureLevels.Select(level => $"\n<color=red>Failed to load level: {level}</color>").ToList();
        diagnostics.Text = failures is [] ? "" : $"Found {levels.TotalLevels} available levels{string.Concat(failures)}";
    }

    /// <summary>Opens another screen, unless one is already opening.</summary>
    static void Leave(string? buttonId, Func<Task> go)
    {
        if (IsChangingState) return;
        if (buttonId != null) Clicked(buttonId);
        Go().Forget();

        async Task Go()
        {
            await WaitButtonAnimation();
            if (FSM_HubWorld.InMainMenu) await go();
        }
    }
}
