using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Server;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using Veyra.Tutorial;
using static Veyra.Server.Narrative;

namespace Veyra.UI;

/// <summary>
/// The screen for furnishing a room: a pin at each place and, for the open place, samples to try out and keep.
/// </summary>
public sealed partial class PNL_EnvironmentDecorations : PNL_BaseHubScreen
{
    public const string ScreenName = "decorationScreen";

    const string StartingTaskState = "StartingDecorationTask";
    const int FramesBeforeLesson = 10;

    /// <summary>Seconds between one pin popping up and the next.</summary>
    const float PinStagger = 0.03f;

    const float FadeSeconds = 0.15f;

    /// <summary>In pixels of the room, and aligned with it.</summary>
    [Authored] RectTransform environmentNodesContainer = null!;

    [Authored] SceneObject nodeTemplate = null!;
    [Authored] Button pnlExitButton = null!, envItemCancelButton = null!, envItemConfirmButton = null!;
    [Authored] SceneObject pnlExitButtonArrowRef = null!;

    /// <summary>Shown only while no place is open and the player may leave.</summary>
    [Authored] SceneObject browsingObjects = null!;

    [Authored] CanvasGroup controls = null!;
    [Authored] SampleRail samples = null!;
    [Authored] DecorationProgressBar progressBar = null!;
    [Authored] UI_Notifier taskNotifier = null!;

    /// <summary>Points at the way home.</summary>
    [Authored] UI_PF_PopupLocked ownHome = null!;

    readonly List<UI_EnvironmentDecorationNode> nodes = [];
    readonly PressGuard leaving = new();
    Settings? currentSettings;
    Tween fading;
    bool isBackFromPhoto;

    /// <summary>The room for which the pins were made.</summary>
    EnvironmentCustomisationItemsDatabase? pinnedRoom;

    public event Action? onRefreshUI;

    public bool HasSettings => currentSettings is not null;

    public Settings CurrentSettings => currentSettings ?? throw new InvalidOperationException($"currentSettings is null on {Name}");

    public Button ExitButton => pnlExitButton;
    public Button ConfirmButton => envItemConfirmButton;
    public SceneObject ExitButtonArrow => pnlExitButtonArrowRef;

    static User User => ServerService.User;
    static EnvironmentService Environments => Service.Get<EnvironmentService>();
    static FTUEService Lessons => Service.Get<FTUEService>();

    static Customised_EnvironmentScene? ShownRoom => Environments.CurrentEnvironmentScene.OrNull() as Customised_EnvironmentScene;

    EnvironmentCustomisationItemsDatabase Room =>
        Service.Get<HubDecorationService>().GetEnvironmentData(CurrentSettings.environmentType, CurrentSettings.CurrentEnvironmentIndex);

    bool MayLeave => !EnvironmentService.IsInNarrative && currentSettings is { AllowExit: true };

    /// <summary>
    /// Opens the screen, and waits until it closes or, with <see cref="Settings.completeOnSelect"/>, until its place does.
    /// </summary>
    /// <returns>Whether the player kept a piece for the place that the settings name.</returns>
    public static async Task<bool> SetupAndShowAndWait(Settings? settings)
    {
        var panel = Service.Get<UIPanelService>().GetPanel<PNL_EnvironmentDecorations>();
        var opening = panel.currentSettings = settings ?? DefaultSettings();
        if (panel.CurrentState is PanelOnState or PanelTurningOnState) panel.SetupUI(true);
        else panel.UIPanelService.Show(panel.PanelId);
        await Wait.Until(() => panel == null || panel.IsPanelClosed || (opening.completeOnSelect && panel.currentDecorationNode is null));
        return opening.completionStatus;
    }

    /// <summary>Returns to browsing the room that the player is in.</summary>
    public void CreateDefaultSettings() => currentSettings = DefaultSettings();

    /// <summary>Shows the room's pins, or goes straight to the place that the settings name.</summary>
    public void SetupUI(bool updateAnimations)
    {
        if (!HasSettings) CreateDefaultSettings();
        UIStateTracker.SetLockedUIState(StartingTaskState, false);
        PlacePins();
        pnlExitButtonArrowRef.SetActive(false);
        taskNotifier.ToggleNotifier(DecorationTasks.Open != null);
        UpdateProgressBar();
        UIPanelService.Show(UIPanelIds.Currency);
        if (CurrentSettings.autoShowCategoryIndex >= 0) ShowOnlyCategory();
        else Browse(updateAnimations);
        onRefreshUI?.Invoke();
        OfferFirstLesson().Forget();
    }

    public void UpdateProgressBar()
    {
        if (HasSettings && !isCompletingTask) progressBar.Show(DecorationTasks.Of(Room));
    }

    /// <summary>In the order of their tasks.</summary>
    public List<UI_EnvironmentDecorationNode> GetActiveDecorationNodes() => nodes.FindAll(node => node.IsShown);

    public void HideAllDecorationNodes()
    {
        foreach (var node in nodes) node.Hide();
        ShownRoom?.Room.Highlight(null);
    }

    public void OnDecorationNodeSelected(UI_EnvironmentDecorationNode node, bool isUnlocked, bool startTask)
    {
        bool isTaskListOpen = !UIPanelService.GetPanel(UIPanelIds.CustomisationTaskSelection).IsPanelClosed;
        if (isTaskListOpen || leaving.IsBusy || UIStateTracker.IsLockedUIState(StartingTaskState)) return;
        if (startTask && DecorationTasks.Open is { } task)
        {
            UIStateTracker.SetLockedUIState(StartingTaskState, true);
            Service.Get<ITaskNavigationService>().LoadCustomisationTask(task);
            Track("nextTaskSilhouette");
        }
        else if (isUnlocked) OpenPlace(node);
        else Track("lockedPin");
    }

    public void UI_Exit() => leaving.Run(() =>
        Service.Get<ILoadingTransitionService>().ShowLoadingTransition(
            Leave, LoadingTransitionId.EnterDecoration, LoadingTransitionType.Rapid));

    public void UI_PlayButtonClicked() => leaving.Run(async () =>
    {
        // The button appears where a piece was just kept: while the camera glides back, this is the second half of a double click.
        if (PNL_Hub.IsChangingState || Environments.CameraCustomFocus) return;
        await PNL_Hub.WaitButtonAnimation();
        Track("home_playLevelButton");
        PNL_Hub.IsChangingState = PNL_Hub.PlayMatch3(this, false);
    });

    public void UI_PhotoModeButton()
    {
        Track("photoMode");
        isBackFromPhoto = true;
        UIPanelService.Hide(PanelId);
        UIPanelService.Show(UIPanelIds.PhotoMode);
    }

    public void UI_OpenTasksList()
    {
        Track("decoTaskList");
        OpenTasksList();
    }

    /// <summary>The task list is shown over the room without these.</summary>
    public void FadeControls(bool visible)
    {
        fading.Kill();
        float target = visible ? 1 : 0;
        if (!Object.ActiveInHierarchy) controls.Alpha = target;
        else fading = Tween.To(() => controls.Alpha, alpha => controls.Alpha = alpha, target, FadeSeconds).WithOwner(this);
    }

    public void OpenTasksList()
    {
        User.Narrative.NarrativeDialogueMode = NarrativeMode.CustomisationNarrative;
        UIPanelService.Show(UIPanelIds.CustomisationTaskSelection);
    }

    protected override void OnInit_Validated()
    {
        base.OnInit_Validated();
        EventManager.Listen<HubWorld.ShowHubEnvironment>(OnEnvironmentChangeRequested, this);
        EventManager.Listen<EnvironmentLoadedEvent>(OnEnvironmentLoaded, this);
        EventManager.Listen<StoreMenuClosedEvent>(OnStorePopupClosed, this);
        EventManager.Listen<UserDataUpdatedEvent>(RefreshPrices, this);
    }

    protected override void OnTurnOn()
    {
        PNL_PlayerInfoCard.IncrementalShow(nameof(PNL_EnvironmentDecorations));
        SetupUI(true);
        PNL_Hub.IsChangingState = false;
        ExplainOwnHome();
        if (!isBackFromPhoto) OfferNextRoom().Forget();
        isBackFromPhoto = false;
    }

    protected override void OnTurnOff()
    {
        PNL_PlayerInfoCard.DecrementalHide(nameof(PNL_EnvironmentDecorations));
        DropPreviews();
        ClosePlace();
        HideAllDecorationNodes();
        UIPanelService.Hide(UIPanelIds.Currency);
        currentSettings = null;
    }

    protected override void LateUpdate()
    {
        // Checked every frame, so that the way out is back as soon as a lesson ends, however it ends.
        envItemCancelButton.Object.SetActive(currentDecorationNode is not null && CurrentSettings.AllowExit && !Lessons.FTUEActive);
        if (MayLeave && !IsAnimating && !SavingEnvironmentChanges && !isCompletingTask && BackKey.Take())
        {
            if (currentDecorationNode is null) UI_Exit();
            else UI_ExitView(true);
        }
        if (ownHome.Object.ActiveSelf && Input.WasPointerPressed()) ownHome.Object.SetActive(false);
        if (ShownRoom is not { } room || Camera.Main is not { } camera) return;
        float unitsPerWorld = Object.Rect!.Size.Y / (2 * camera.OrthographicSize);
        var offset = room.Transform.Position - camera.Transform.Position;
        environmentNodesContainer.AnchoredPosition = new Vector2(offset.X, offset.Y) * unitsPerWorld;
        environmentNodesContainer.LocalScale = new(unitsPerWorld / Sprite.UsualPixelsPerUnit);
    }

    static Settings DefaultSettings()
    {
        int room = User.CoreData.CurrentRoom;
        var task = Service.Get<TaskSystemService>().GetFirstRoomCustomisationTask(room)
            ?? throw new InvalidOperationException($"Cannot find task for room ID: {room}");
        return new() { environmentType = task.environmentType, environmentIndex = new(task.environmentIndex) };
    }

    void Track(string button) => EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = ScreenName, ButtonId = button });

    /// <summary>One pin for each task of the room. Places that only events fill have none.</summary>
    void PlacePins()
    {
        if (pinnedRoom == Room) return;
        pinnedRoom = Room;
        foreach (var node in nodes) Destroy(node.Object);
        nodes.Clear();
        foreach (var task in DecorationTasks.Of(pinnedRoom).DistinctBy(task => task.categoryID))
        {
            var node =
                nodeTemplate.Instantiate(environmentNodesContainer.Object, inactive: true).GetComponent<UI_EnvironmentDecorationNode>()!;
            node.Set(this, pinnedRoom.GetPlace(task.categoryID), task);
            nodes.Add(node);
        }
    }

    void Browse(bool bringsNextIntoView)
    {
        ClosePlace();
        browsingObjects.SetActive(MayLeave);
        pnlExitButton.Object.SetActive(MayLeave);
        progressBar.Object.SetActive(nodes.Count > 0);
        UpdateMatch3Button();
        UpdateMatch3PulseButton();
        PNL_Currency.ShowAllCurrencies();
        PNL_Currency.SetSettingsButtonVisibility(MayLeave);
        if (isCompletingTask) return;
        for (int i = 0; i < nodes.Count; i++) nodes[i].Show(i * PinStagger);
        PointOutNextPlace(bringsNextIntoView);
    }

    void PointOutNextPlace(bool bringsIntoView)
    {
        var next = nodes.Find(node => node.IsShown && node.UnlockedInNextAvailableTask)?.Place;
        if (DecorationTasks.Open is { } task && DecorationTasks.Of(Room).Contains(task)
            && !nodes.Exists(node => node.UnlockedInNextAvailableTask))
        {
            string name = LocManager.GetTextViaLocHashID(task.taskDisplayName);
            EngineLog.Error($"Cannot find silhouette for next task {name} ({task.TaskId})\ncategory: {task.categoryID}. "
                + "Another task of the room has this category: give each its own.", this);
        }
        ShownRoom?.Room.Highlight(next);
        if (next is not null && bringsIntoView) ShownRoom?.BringIntoView(next.PinPosition.X);
    }

    async Task OfferFirstLesson()
    {
        await Wait.Frames(FramesBeforeLesson, Lifetime);
        if (!HasSettings || EnvironmentService.IsInNarrative || currentDecorationNode is not null) return;
        if (Lessons.HasCompletedFTUE(FTUESectionId.ReputationEarned2))
            await Lessons.RunFTUE(FTUESectionId.ApartmentMenu1, false, false, false);
    }

    /// <summary>Rooms are furnished in order: players who have moved to the canal early find other rooms here, and are told why.</summary>
    void ExplainOwnHome()
    {
        var first = DecorationTasks.FirstOf(EnvironmentSettings.ApartmentType.Level2);
        bool waits = MayLeave && VeyraNarrativeEventController.IsSet(StoryNames.MovedFlag)
            && !first.CheckIfHasBeenCompleted() && DecorationTasks.Open != first;
        ownHome.Object.SetActive(false);
        if (waits) ownHome.Explain(VeyraServerSettings.Settings.EnvironmentSettings.RoomsSettings[first.roomID].Name, first);
    }

    /// <summary>No pin leads to a task in another room, so the task list opens by itself.</summary>
    async Task OfferNextRoom()
    {
        await Wait.Frames(FramesBeforeLesson, Lifetime);
        await Wait.While(() => Service.Get<ILoadingTransitionService>().IsCovering, Lifetime);
        if (!MayLeave || currentDecorationNode is not null || isCompletingTask || leaving.IsBusy || Lessons.FTUEActive) return;
        if (DecorationTasks.Open is not { } next || DecorationTasks.Of(Room).Contains(next)) return;
        if (DecorationTasks.All.FindLast(task => task.roomID == next.roomID - 1) is not { } lastBefore) return;
        OpenTasksList();
        UIPanelService.GetPanel<ICustomisationTaskSelectionPanel>().RunRoomCompleteAnimation(lastBefore);
    }

    async Task Leave()
    {
        if (EnvironmentService.IsInNarrative)
        {
            UIPanelService.Hide(PanelId);
            return;
        }
        Environments.ToggleCharacterVisible(true);
        await FSM_HubWorld.FSM.ChangeStateAsync("MainMenu");
    }

    void OnEnvironmentChangeRequested()
    {
        if (!HasSettings) return;
        CreateDefaultSettings();
        SetupUI(true);
    }

    /// <summary>The screen may open before its room has loaded.</summary>
    void OnEnvironmentLoaded()
    {
        if (HasSettings) PointOutNextPlace(bringsIntoView: true);
    }

    /// <summary>What the screen is opened for.</summary>
    public sealed class Settings
    {
        public delegate Task SaveDelegate(bool saveCustomisation);

        /// <summary>Whether the player may leave the screen, or a place without keeping anything.</summary>
        public bool AllowExit = true;

        /// <summary>Called when a piece was kept, with whether that changed the room.</summary>
        public SaveDelegate? saveMethod = DefaultSaveMethod;

        public HubWorldEnvironments environmentType;

        /// <summary>If null, that of the player's current room.</summary>
        public EnvironmentIndex? environmentIndex;

        /// <summary>The place to open at once; -1 for none.</summary>
        public int autoShowCategoryIndex = -1;

        /// <summary>Closes the screen as soon as the place closes.</summary>
        public bool autoExit;

        /// <summary>Makes the caller wait only until the place closes.</summary>
        public bool completeOnSelect;

        /// <summary>Whether a piece was kept for the place that was opened at once.</summary>
        public bool completionStatus;

        /// <summary>Ids of the only pieces to offer; empty for all.</summary>
        public string[]? showOnlyItems;

        public EnvironmentIndex CurrentEnvironmentIndex => environmentIndex ?? DefaultSettings().environmentIndex!.Value;
    }
}
