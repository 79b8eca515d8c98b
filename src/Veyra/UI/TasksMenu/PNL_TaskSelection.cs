using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Events;
using Veyra.Progression;
using Veyra.Scripts;
using Veyra.TaskSystem;
using static Veyra.Server.Narrative;

namespace Veyra.UI;

/// <summary>The tasks of the player's current chapter, in the season or in the nights.</summary>
public sealed partial class PNL_TaskSelection : PNL_BaseTaskSelection
{
    public enum TaskViewStatus
    {
        CanViewButMustPurchase, CanViewPurchaseNotNeeded, NotEnoughCurrency, AnotherTaskIsActive, CanNotBeViewed, Undefined,
    }

    /// <param name="isDebugTask">Listed whether or not the player has reached it.</param>
    /// <param name="controlledStarCost">Replaces the task's own cost.</param>
    public sealed record TaskButtonInfo(TaskNode taskNode, bool isDebugTask = false, int? controlledStarCost = null)
    {
        /// <summary>A card that only says that its task is done needs none.</summary>
        public bool NeedsScene => !taskNode.customisationTask && (isDebugTask || !taskNode.CheckIfHasBeenCompleted());
    }

    [Authored] UILocLabelBase caption = null!, question = null!, summary = null!, nothingLeftText = null!;
    [Authored] Image clue = null!;
    [Authored] SceneObject progressGroup = null!, completedTasksObjRef = null!, nothingLeft = null!;
    [Authored] SceneObject unlocksRankTaskObjRef = null!;
    [Authored] UILocLabelBase unlocksRankTaskLabel = null!;
    [Authored] UI_SplitTaskButton splitTask = null!;
    [Authored] ChapterRewardsBubble rewards = null!;

    /// <summary>Placeholders for tasks that the player hasn't reached, which give nothing away.</summary>
    [Authored] SceneObject[] blankCards = [];

    [Authored] SceneObject lamp = null!, lampLight = null!;
    [Authored] UILocLabelBase lampLabel = null!;

    /// <summary>The task after which the lamp appears.</summary>
    [Authored] string nightsOpenAfter = "";

    int currentActiveChapter;

    public static bool ShouldFirstTaskBeFreeAfterGateUnlock =>
        StarGateFeatureEnabled && PlayerStory.IsSwitchedOn("first_task_free_after_nar_gate");

    public static bool IsCustomisationMode => Mode == NarrativeMode.CustomisationNarrative;

    static NarrativeMode Mode => PlayerStory.Narrative.NarrativeDialogueMode;

    /// <summary>"Prologue", "Chapter 3", "Night 1".</summary>
    internal static LocStruct NameOfChapter(int chapter) =>
        Mode == NarrativeMode.OdileNarrative ? new("Tasks_Night", [$"{chapter + 1}"])
        : IsCustomisationMode ? new("Decorate_Tasks")
        : chapter == 0 ? new("Tasks_Prologue")
        : new("Tasks_Chapter", [$"{chapter}"]);

    public static bool ShouldAutoExitTaskMenu() => EmbeddedScriptService.ExecuteCustom<bool>("ShouldAutoExitTaskMenu");

    public ChapterMasterNode? GetCurrentChapterNode() => Tasks.GetChapterNode(currentActiveChapter);

    public void UI_ExitButtonClicked()
    {
        if (CurrentMenuState is TasksMenuState.FillInStars or TasksMenuState.GoToSelectedTask) return;
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = "taskList", ButtonId = "closeButton" });
        GoBack().Forget();
    }

    /// <summary>The lamp: switches between the season and the nights.</summary>
    public void UI_SwitchBranch()
    {
        if (CurrentMenuState != TasksMenuState.Idle) return;
        ShowBranch(PlayerStory.Narrative.OnDefaultBranch ? NarrativeMode.OdileNarrative : NarrativeMode.MarenNarrative);
        caption.Transform.Parent!.PunchScale(new(0.04f), 0.3f, vibrato: 2);
    }

    protected override void OnTurnOn()
    {
        // Opens on the branch that still has something to read.
        bool areNightsLeft = Tasks.NextNightTask != null;
        if (Mode == NarrativeMode.OdileNarrative && !areNightsLeft)
            PlayerStory.Narrative.ChangeNarrativeBranch(NarrativeMode.MarenNarrative);
        else if (PlayerStory.Narrative.OnDefaultBranch && TaskSystemService.IsSeasonOver && areNightsLeft)
            PlayerStory.Narrative.ChangeNarrativeBranch(NarrativeMode.OdileNarrative);
        base.OnTurnOn();
        EventManager.Listen<ChapterChangedEvent>(OnChapterChanged);
        PNL_PlayerInfoCard.IncrementalShow(nameof(PNL_TaskSelection));
        EventManager.Fire("ChapterBackgroundShow", this);
        BeginVisit();
        writersTools.SetActive(showAllTasksDebug);
        currentActiveChapter = PlayerStory.Branch.StoryChapter;
        Refresh();
        if (CurrentMenuState != TasksMenuState.ChapterCompleteChecklist)
            EmbeddedScriptService.TriggerSignpost(EmbeddedScriptSignpost.OnEnterTaskMenu);
        if (IsCustomisationMode && Service.Get<IProgressionSystemService>().HasRewardsOrUnlocksToGive)
            HandOver(FSM_TaskMenu.RewardsScreen).Forget();
    }

    protected override void OnTurnOff()
    {
        EventManager.RemoveListener<ChapterChangedEvent>(OnChapterChanged);
        PNL_PlayerInfoCard.DecrementalHide(nameof(PNL_TaskSelection));
        EndVisit();
    }

    protected override void HideAllInstantiatedPoolObjects()
    {
        base.HideAllInstantiatedPoolObjects();
        splitTask.Hide();
        unlocksRankTaskObjRef.SetActive(false);
        completedTasksObjRef.SetActive(false);
        nothingLeft.SetActive(false);
        ShowBlankCards(0);
    }

    protected override async Task Redraw(CancellationToken cancel)
    {
        if (PlayerStory.Narrative.OnDefaultBranch && FSM_TaskMenu.IsOutOfTasks)
        {
            await Wait.While(() => UIPanelService.PanelsAnimating || UIPanelService.PanelIsActive(UIPanelIds.ChapterComplete), cancel);
            await FSM_TaskMenu.GoHome();
            return;
        }
        RefreshChapterIconAndDescription();
        RefreshTaskProgression();
        RefreshStarGate();
        RefreshLamp();
        RefreshCheckIfNeedGoToNextChapter();
        if (Tasks.ChapterStatus != StatusOfChapter.InProgress) await CompleteChapter();
        else await RefreshTasksList(cancel);
    }

    /// <summary>If the menu was opened from the decoration screen, returns there.</summary>
    static async Task GoBack()
    {
        const string Decorating = "EnvironmentCustomisation";
        bool wasDecorating = FSM_HubWorld.FSM.IsInState(Decorating);
        await FSM_TaskMenu.GoHome();
        if (wasDecorating) await FSM_HubWorld.FSM.ChangeStateAsync(Decorating);
    }

    void OnChapterChanged(object sender, ChapterChangedEvent changed)
    {
        (currentActiveChapter, Tasks.ChapterStatus) = (PlayerStory.Branch.StoryChapter, StatusOfChapter.InProgress);
        Refresh();
    }

    void ShowBranch(NarrativeMode branch)
    {
        PlayerStory.Narrative.ChangeNarrativeBranch(branch);
        Tasks.ProcessAutocompleteTasks();
        currentActiveChapter = PlayerStory.Branch.StoryChapter;
        Refresh();
    }

    /// <summary>Ends a chapter whose last task was completed without its scene.</summary>
    void RefreshCheckIfNeedGoToNextChapter()
    {
        if (showAllTasksDebug || Tasks.DisableOutOfTasksScreen || !PlayerStory.Narrative.OnDefaultBranch) return;
        if (Tasks.ChapterStatus != StatusOfChapter.InProgress || Tasks.HasTasksRemainingForNarrativeChapter(currentActiveChapter)) return;
        PlayerStory.Narrative.ProgressToNextStoryChapter();
        Tasks.ChapterStatus = StatusOfChapter.ChapterFinishedViaTasksMenu;
    }

    /// <summary>After the last chapter, the page keeps its photo and says that more is coming.</summary>
    void RefreshChapterIconAndDescription()
    {
        var chapter = GetCurrentChapterNode();
        caption.Set(NameOfChapter(currentActiveChapter));
        title.Set(chapter?.chapterTitleTextLocId ?? "ComingSoon");
        question.Set(chapter?.chapterDescriptionHeaderTextLocId ?? "Tasks_MoreIsComing");
        summary.Set(chapter?.chapterDescriptionBodyTextLocId ?? 0);
        ShowPhoto((chapter ?? Tasks.GetChapterNode(currentActiveChapter - 1))?.chapterBackgroundIcon);
        clue.Sprite = chapter?.chapterClueIcon;
        clue.Object.SetActive(clue.Sprite != null);
        progressGroup.SetActive(chapter != null);
        rewards.Offer(PlayerStory.Narrative.OnDefaultBranch);
    }

    void RefreshTaskProgression()
    {
        var (done, total) = CountTasks();
        ShowProgress(done, total);
    }

    (int Done, int Total) CountTasks()
    {
        var chapter = GetCurrentChapterNode();
        var tasks = chapter?.GetAllTaskNodesForChapter(TaskNode.TaskType.StandardTask) ?? [];
        int total = chapter?.tasksInChapter > 0 ? chapter.tasksInChapter : tasks.Count;
        return (tasks.Count(task => task.CheckIfHasBeenCompleted()), total);
    }

    void ShowBlankCards(int count)
    {
        foreach (var (i, card) in blankCards.Index())
        {
            card.SetActive(i < count);
            card.Transform.SetAsLastSibling();
        }
    }

    void RefreshLamp()
    {
        bool isNight = Mode == NarrativeMode.OdileNarrative;
        lamp.SetActive(Tasks.NextNightTask != null && Tasks.HasCompletedTask(nightsOpenAfter));
        lampLight.SetActive(!isNight);      // switched off while visiting Odile
        lampLabel.Set(new LocID(isNight ? "Tasks_ToSeason" : "Tasks_ToNights"));
    }

    async Task RefreshTasksList(CancellationToken cancel)
    {
        await WaitUntilUncovered(cancel);
        try { await ShowAvailableTaskItems(cancel); }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            await AsyncCall.Try(Task.FromException(error), loadingScreenType: AsyncCall.LoadingScreenType.None);
        }
    }

    async Task ShowAvailableTaskItems(CancellationToken cancel)
    {
        var tasks = Tasks.GetAllTasksForChapter(currentActiveChapter);
        var open = tasks.FindAll(task => task.IsViewable() && !task.updateLocked);
        var viewable = open.FindAll(task => !task.customisationTask || DecorationTasks.IsWithinRank(task));
        var completed = tasks.FindAll(task => task.CheckIfHasBeenCompleted());
        if (viewable.Count == 0 && !IsCustomisationMode && !showAllTasksDebug && !Tasks.DisableOutOfTasksScreen)
        {
            await SayThatMoreIsComing(cancel);
            return;
        }
        nothingLeft.SetActive(tasks.Count == 0);
        nothingLeftText.Set(new LocID(lamp.ActiveSelf ? "Tasks_NightsLeft" : "Tasks_SeasonOver"));
        if (IsGated && !StarGateFeatureEnabled) OpenGateForFree();
        if (IsGateShown) return;

        var active = viewable.Find(task => task.TaskId == PlayerStory.Branch.ActiveTask) ?? viewable.Find(task => task.HasBegun);
        if (viewable is [{ showAsOrSplit: true } first, { showAsOrSplit: true } second] && !showAllTasksDebug
            && viewable.TrueForAll(task => task.taskType == TaskNode.TaskType.StandardTask))
        {
            splitTask.Transform.SetAsLastSibling();
            await splitTask.Show(this, first, second, viewable, active);
        }
        else await AddCards(viewable.Select(task => new TaskButtonInfo(task, controlledStarCost: IsFree(task) ? 0 : null)));

        if (showAllTasksDebug) await AddCards(tasks.Except(open).Except(completed).Select(OutOfTurn));
        else if (!IsCustomisationMode && CountTasks() is var (done, total)) ShowBlankCards(total - done - 1);

        var nextRank = open.Except(viewable).GroupBy(task => task.CurrencyCost).MinBy(rank => rank.Key);
        if (nextRank != null) unlocksRankTaskLabel.SetTextDirectly($"Unlocks at Rank {nextRank.Key + 1}");     // as ranks are shown
        await AddGroup(unlocksRankTaskObjRef, [.. nextRank?.AsEnumerable() ?? []]);
        await AddGroup(completedTasksObjRef, completed);

        TaskButtonInfo OutOfTurn(TaskNode task) => new(task, isDebugTask: showAllTasksDebug);

        Task AddGroup(SceneObject heading, List<TaskNode> group)
        {
            cancel.ThrowIfCancellationRequested();
            heading.SetActive(group.Count > 0);
            heading.Transform.SetAsLastSibling();
            return AddCards(group.Select(OutOfTurn));
        }

        bool IsFree(TaskNode task) => task == tasks[0] && ShouldFirstTaskBeFreeAfterGateUnlock;

        // Waits for a scene to load before taking a card, as a newer refresh may take them all meanwhile.
        async Task AddCards(IEnumerable<TaskButtonInfo> entries)
        {
            foreach (var entry in entries)
            {
                if (entry.NeedsScene)
                {
                    await entry.taskNode.LoadDialogueScene();
                    await Wait.NextFrame();     // loading it has used up this one
                }
                cancel.ThrowIfCancellationRequested();
                await GetOrAddTaskButton().Show(this, entry, viewable, active);
            }
        }
    }

    async Task SayThatMoreIsComing(CancellationToken cancel)
    {
        await Wait.While(() => UIPanelService.PanelsAnimating, cancel);
        await FSM_TaskMenu.GoHome();
        await Wait.Until(() => FSM_HubWorld.CompletelyInMainMenu, Lifetime);
        PNL_Hub.IsChangingState = false;
        UIPanelService.GetPopup(UIPopupIds.PopupComingSoon).ShowPopupOnTop();
    }
}
