using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Utilities;
using Veyra.EnvironmentCustomisation;
using Veyra.Progression;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using static Veyra.UI.PNL_TaskSelection;

namespace Veyra.UI;

/// <summary>The card of one task. It works out whether the player may open the task, and leaves its clicks to the list.</summary>
public sealed class UI_TaskButton : BaseBehaviour
{
    public enum TaskHierarchyType { Normal = 0, Bonus = 1, CompletedTask = 2, Locked = 3 }

    const int DecorateText = 898554521, ContinueText = -776656673;

    /// <summary>How much taller a bonus card is, for its plaque; and how far a card slides in.</summary>
    const float PlaqueRoom = 26, SlideWay = 860;

    const float SlideSeconds = 0.34f, FadeSeconds = 0.6f, FadedOpacity = 0.7f, BubbleSeconds = 2.2f;

    [Authored] Button buttonRef = null!;
    [Authored] RectTransform body = null!;
    [Authored] CanvasGroup bodyGroup = null!, contents = null!;
    [Authored] Image paper = null!, priceButton = null!;

    /// <summary>The colour of the card's edge, by look.</summary>
    [Authored] Color[] edges = [];

    [Authored] UI_ActorPortrait portrait = null!;
    [Authored] UILocLabelBase textRef = null!, gainedReputationLabel = null!;
    [Authored] SceneObject taskShadow = null!, bonusPlaque = null!, tick = null!, padlock = null!, rankBadge = null!, reputation = null!,
        timerHierarchyRef = null!;
    [Authored] Label timerTextRef = null!, rankLabel = null!;
    [Authored] PriceTag price = null!;

    /// <summary>The price's button for the task that leads on, and for all others.</summary>
    [Authored] Sprite wayForward = null!, sideWay = null!;

    [Authored] UI_PF_PopupLocked PF_PopupLockedRef = null!;
    [Authored] UI_TaskDebugTools debugContainer = null!;

    PNL_BaseTaskSelection? pnlTaskSelection;
    int? controlledCurrencyCost;
    bool taskButtonSelected, hasTimer;
    long shownSeconds;
    Tween moving, PF_PopupLockedTween;

    [NotAuthored] public TaskNode? Task { get; private set; }

    [NotAuthored] public NarrativeGraph? DialogueScene { get; private set; }

    public TaskHierarchyType TaskHierarchyStatus { get; private set; }

    public TaskViewStatus TaskViewableStatus { get; private set; }

    public int CostForEntry => controlledCurrencyCost ?? Task?.CurrencyCost ?? 1;

    /// <summary>The rank that a decoration task needs.</summary>
    public int GetUnlockRank => Task!.CurrencyCost;

    /// <summary>Compares stars, or the rank for a decoration task.</summary>
    public bool IsAffordable => (Task is { customisationTask: true } ? PlayerStory.User.ReputationRank : PlayerStory.Stars) >= CostForEntry;

    /// <summary>While it slides in or fades away.</summary>
    public bool IsMoving => moving.IsActive;

    /// <summary>Where spent stars fly to.</summary>
    public Transform StarsCurrencyTextTransform => price.Icon.Transform;

    public string RemainingTimeText => TimeText.Hours(Task?.RemainingTimeUntilExpire ?? TimeSpan.Zero);

    static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    /// <summary>Shows a story task. The card stays hidden if its scene is missing, or if the player has already seen it expire.</summary>
    /// <param name="allVisibleTasks">Those that the player may pick now.</param>
    /// <param name="currentActiveTaskNode">The one that was begun but not finished, if any.</param>
    public async Task Show(PNL_BaseTaskSelection panel, TaskButtonInfo info, IEnumerable<TaskNode> allVisibleTasks,
        TaskNode? currentActiveTaskNode)
    {
        var task = Bind(panel, info);
        bool isDone = task.CheckIfHasBeenCompleted() && !info.isDebugTask;
        if (info.NeedsScene && (DialogueScene = await task.LoadDialogueScene()) is null) return;
        TaskViewableStatus = FindStatus(info, allVisibleTasks, currentActiveTaskNode);
        hasTimer = !isDone && task.TaskTimerInfo != null && Tasks.CanTasksStartExpiring;
        if (hasTimer && task.HasExpired && task.TaskTimerInfo!.hasSeenFadeAway) return;

        bool isBonus = task.taskType == TaskNode.TaskType.BonusTask;
        ShowHierarchy(isDone ? TaskHierarchyType.CompletedTask : isBonus ? TaskHierarchyType.Bonus : TaskHierarchyType.Normal);
        buttonRef.Interactable = !isDone && TaskViewableStatus != TaskViewStatus.CanNotBeViewed;
        if (panel.ShowsWritersTools) debugContainer.Show(task, panel);
        if (isDone || info.isDebugTask || Tasks.HasSeenTask(task.TaskId)) return;
        Tasks.MarkTaskSeen(task.TaskId);
        SlideIn(panel.TakeTurnToSlideIn());
    }

    /// <param name="available">Whether it is the place that the player may furnish now.</param>
    public void ShowCustomisation(PNL_BaseTaskSelection panel, TaskButtonInfo info, bool available)
    {
        bool isDone = Bind(panel, info).CheckIfHasBeenCompleted();
        TaskViewableStatus = available ? TaskViewStatus.CanViewButMustPurchase : TaskViewStatus.CanNotBeViewed;
        ShowHierarchy(isDone ? TaskHierarchyType.CompletedTask : available ? TaskHierarchyType.Normal : TaskHierarchyType.Locked);
        buttonRef.Interactable = !isDone;
    }

    /// <summary>Releases the task's scene, unless it is being played or about to be.</summary>
    public void Hide()
    {
        Object.SetActive(false);
        if (DialogueScene is null || taskButtonSelected || DialogueScene == NarrativeController.Instance.CurrentDialogueScene) return;
        Task!.ReleaseDialogueScene();
        DialogueScene = null;
    }

    public void UI_TaskButtonClicked()
    {
        var panel = pnlTaskSelection ?? throw new InvalidOperationException("pnlTaskSelection not set on task button!");
        taskButtonSelected = panel.OnValidTaskButtonClicked(this);
        if (TaskHierarchyStatus == TaskHierarchyType.Locked) ShowLockedPopupIfLocked();
    }

    protected override void Update()
    {
        if (!hasTimer || Task!.RemainingTimeUntilExpire is not { } left) return;
        if (Task.HasExpired) PerformFadeAway();
        else if ((long)left.TotalSeconds != shownSeconds) (shownSeconds, timerTextRef.Text) = ((long)left.TotalSeconds, RemainingTimeText);
    }

    TaskNode Bind(PNL_BaseTaskSelection panel, TaskButtonInfo info)
    {
        (pnlTaskSelection, Task, controlledCurrencyCost) = (panel, info.taskNode, info.controlledStarCost);
        (taskButtonSelected, hasTimer, DialogueScene, TaskViewableStatus) = (false, false, null, TaskViewStatus.Undefined);
        return info.taskNode;
    }

    TaskViewStatus FindStatus(TaskButtonInfo info, IEnumerable<TaskNode> visible, TaskNode? active)
    {
        var task = info.taskNode;
        if (active != null) return active == task ? TaskViewStatus.CanViewPurchaseNotNeeded : TaskViewStatus.AnotherTaskIsActive;
        if (task.CheckIfHasBeenCompleted())
            return info.isDebugTask ? TaskViewStatus.CanViewPurchaseNotNeeded : TaskViewStatus.CanNotBeViewed;
        if (!info.isDebugTask && !visible.Contains(task)) return TaskViewStatus.CanNotBeViewed;
        if (task.HasBegun) return TaskViewStatus.CanViewPurchaseNotNeeded;
        return IsAffordable ? TaskViewStatus.CanViewButMustPurchase : TaskViewStatus.NotEnoughCurrency;
    }

    void ShowHierarchy(TaskHierarchyType look)
    {
        var task = Task!;
        bool isOpen = look is TaskHierarchyType.Normal or TaskHierarchyType.Bonus;
        TaskHierarchyStatus = look;
        moving.Kill();
        Object.Rect!.SizeDelta = Object.Rect.SizeDelta with { Y = body.Size.Y + (look == TaskHierarchyType.Bonus ? PlaqueRoom : 0) };
        body.AnchoredPosition = body.AnchoredPosition with { X = 0 };
        (paper.Ink, bodyGroup.Alpha, contents.Alpha) = (edges[(int)look], 1, isOpen ? 1 : FadedOpacity);
        taskShadow.SetActive(isOpen);
        bonusPlaque.SetActive(look == TaskHierarchyType.Bonus);
        tick.SetActive(look == TaskHierarchyType.CompletedTask);
        padlock.SetActive(look == TaskHierarchyType.Locked);
        priceButton.Object.SetActive(isOpen);
        TurnOffPf_PopupLockedSceneObject();
        debugContainer.Object.SetActive(false);

        textRef.Set(task.taskDisplayName);
        int earned = Service.Get<ProgressionSystemService>().ProgressionSystem.FetchReputationEarnedForTask(task);
        reputation.SetActive(isOpen && earned > 0 && !hasTimer);
        gainedReputationLabel.SetTextDirectly($"+{earned}");
        timerHierarchyRef.SetActive(hasTimer);
        timerTextRef.Text = RemainingTimeText;
        if (isOpen) ShowPrice(task, leadsOn: look == TaskHierarchyType.Normal);
        rankBadge.SetActive(look == TaskHierarchyType.Locked && !IsAffordable);
        if (rankBadge.ActiveSelf) rankLabel.Text = $"{GetUnlockRank + 1}";      // as ranks are shown
        Object.SetActive(true);

        if (task.customisationTask) portrait.ShowPicture(FurnitureIconOf(task));
        else if (task.taskIcon != null) portrait.ShowPicture(task.taskIcon);
        else portrait.ShowGiverOf(task);
    }

    static Sprite? FurnitureIconOf(TaskNode task)
    {
        var piece = Service.Get<EnvironmentService>().GetDecorationItem(task.availableItems.FirstOrDefault("ENV_APT01_V03_Table"));
        return Service.Get<UIIconService>().GetFurnitureCategoryIcon(piece?.visualCategory ?? default);
    }

    void ShowPrice(TaskNode task, bool leadsOn)
    {
        bool isPaid = TaskViewableStatus == TaskViewStatus.CanViewPurchaseNotNeeded;
        LocID words = task.customisationTask ? DecorateText : isPaid ? ContinueText : CostForEntry < 1 ? LocID.HashOf("Free") : 0;
        price.SetWords(words);
        if (words == 0) price.Show(Server.Currency.StarsCode, CostForEntry);
        else price.Show(null, "");

        bool isGreen = isPaid || leadsOn && TaskViewableStatus != TaskViewStatus.AnotherTaskIsActive;
        priceButton.Sprite = isGreen ? wayForward : sideWay;
        foreach (var label in priceButton.Object.GetComponentsInChildren<Label>(includeInactive: true))
            label.StrokeColor = Color.Parse(isGreen ? "#064A38" : "#23165E");
    }

    void SlideIn(float delay)
    {
        var place = body.AnchoredPosition;
        body.AnchoredPosition = place with { X = SlideWay };
        moving = body.TweenAnchoredPosition(place, SlideSeconds).WithDelay(delay).WithEase(Ease.OutCubic);
    }

    /// <summary>Shows an expired bonus task fading away, once.</summary>
    void PerformFadeAway()
    {
        Task!.TaskTimerInfo!.hasSeenFadeAway = true;
        (hasTimer, buttonRef.Interactable) = (false, false);
        moving.Kill();
        moving = Tween.To(() => bodyGroup.Alpha, alpha => bodyGroup.Alpha = alpha, 0f, FadeSeconds).WithDelay(FadeSeconds).WithOwner(this)
            .OnComplete(Hide);
    }

    /// <summary>Says briefly what the player has to do first.</summary>
    void ShowLockedPopupIfLocked()
    {
        var popup = PF_PopupLockedRef;
        popup.Object.SetActive(true);
        popup.SetTitleText(Task!.taskDisplayName);
        if (IsAffordable) popup.SetCompleteTasksText(Task.roomID);
        else popup.SetRankText(GetUnlockRank);
        PF_PopupLockedTween.Kill();
        popup.Transform.LocalScale = new(0.6f);
        popup.Transform.TweenScale(1, 0.18f).WithEase(Ease.OutBack);
        PF_PopupLockedTween = popup.Transform.TweenScale(0, 0.12f).WithDelay(BubbleSeconds).OnComplete(TurnOffPf_PopupLockedSceneObject);
    }

    void TurnOffPf_PopupLockedSceneObject() => PF_PopupLockedRef.Object.SetActive(false);
}

/// <summary>Two tasks of which the player can have only one.</summary>
public sealed class UI_SplitTaskButton : BaseBehaviour
{
    [Authored] UI_TaskButton topTaskButton = null!, bottomTaskButton = null!;

    public async Task Show(PNL_TaskSelection panel, TaskNode taskA, TaskNode taskB, List<TaskNode> allVisibleTasks,
        TaskNode? currentActiveTaskNode)
    {
        Object.SetActive(true);
        await Task.WhenAll(
            topTaskButton.Show(panel, new(taskA), allVisibleTasks, currentActiveTaskNode),
            bottomTaskButton.Show(panel, new(taskB), allVisibleTasks, currentActiveTaskNode));
    }

    public void Hide()
    {
        topTaskButton.Hide();
        bottomTaskButton.Hide();
        Object.SetActive(false);
    }
}
