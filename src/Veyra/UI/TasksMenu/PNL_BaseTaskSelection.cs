using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.TaskSystem;
using Veyra.Tutorial;

namespace Veyra.UI;

/// <summary>A list of tasks, as lessons see it.</summary>
public interface ITaskSelectionPanel
{
    void ToggleCloseButtonEnabled(bool enabled);
}

/// <summary>The ring binder: on the left page, what the tasks are about and how many are done; on the right, their cards.</summary>
public abstract class PNL_BaseTaskSelection : UIPanel_Validated, ITaskSelectionPanel
{
    /// <summary>New cards slide in once the binder is open, one after another.</summary>
    const float FirstSlideSeconds = 0.25f, SecondsBetweenSlides = 0.08f;

    [Authored] SceneObject closeButton = null!;
    [Authored] UI_TaskButton taskButtonTemplate = null!;
    [Authored] Transform taskButtonsParent = null!;
    [Authored] ScrollView tasksScrollRect = null!;
    [Authored] Image photo = null!;
    [Authored] protected UILocLabelBase title = null!;
    [Authored] UILocLabelBase completedTasksLabel = null!;
    [Authored] ProgressBar progress = null!;

    readonly List<UI_TaskButton> existingTaskButtons = [];
    CancellationTokenSource? refreshing;
    int slidingCards;

    [NotAuthored] public bool ToggleScrollRectEnabled { get => tasksScrollRect.Enabled; set => tasksScrollRect.Enabled = value; }

    /// <summary>1 is the top.</summary>
    [NotAuthored]
    public float ScrollRectPosition
    {
        get => tasksScrollRect.VerticalNormalizedPosition;
        set => tasksScrollRect.VerticalNormalizedPosition = value;
    }

    internal virtual bool ShowsWritersTools => VeyraConsts.Debug.IsDebugMode;

    protected static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    public void ToggleCloseButtonEnabled(bool enabled) => closeButton.SetActive(enabled);

    /// <summary>Refreshes everything, and cancels a refresh in progress.</summary>
    public void Refresh()
    {
        EndRefresh();
        refreshing = new();
        Run(refreshing.Token).Forget();

        async Task Run(CancellationToken cancel)
        {
            try { await Redraw(cancel); }
            catch (OperationCanceledException) when (cancel.IsCancellationRequested) { }
        }
    }

    /// <returns>Whether the task is being opened.</returns>
    public abstract bool OnValidTaskButtonClicked(UI_TaskButton taskButton);

    /// <summary>How many seconds the next new card waits.</summary>
    internal float TakeTurnToSlideIn() => FirstSlideSeconds + SecondsBetweenSlides * slidingCards++;

    protected abstract Task Redraw(CancellationToken cancel);

    protected override void OnTurnOn()
    {
        Tasks.ProcessAutocompleteTasks();
        SetInteractable(true);
        ToggleCloseButtonEnabled(true);
        (ToggleScrollRectEnabled, ScrollRectPosition) = (true, 1);
    }

    protected override void OnHidden() => EndRefresh();

    /// <summary>Lessons are about the first cards, which have to stay where the hand points.</summary>
    protected override void Update()
    {
        base.Update();
        if (Service.TryGet<IFTUEService>() is { FTUEActive: true }) ScrollRectPosition = 1;
    }

    protected virtual void HideAllInstantiatedPoolObjects()
    {
        foreach (var button in existingTaskButtons) button.Hide();
    }

    /// <summary>Returns a hidden card, below all those shown.</summary>
    protected UI_TaskButton GetOrAddTaskButton()
    {
        var button = existingTaskButtons.Find(known => !known.Object.ActiveSelf);
        if (button is null)
        {
            button = taskButtonTemplate.Object.Instantiate(taskButtonsParent.Object, inactive: true).GetComponent<UI_TaskButton>()!;
            existingTaskButtons.Add(button);
        }
        button.Transform.SetAsLastSibling();
        return button;
    }

    /// <summary>Fills the photo with the middle of a picture.</summary>
    protected void ShowPhoto(Sprite? picture)
    {
        photo.Sprite = picture;
        if (picture != null) photo.GetComponent<AspectRatioFitter>()!.Ratio = picture.Size.X / picture.Size.Y;
    }

    protected void ShowProgress(int completed, int total)
    {
        completedTasksLabel.Set(-1388273271, [$"{completed}", $"{total}"]);
        progress.Show(completed, Math.Max(total, 1));
    }

    /// <summary>Cards are only laid out once the player can see them arrive.</summary>
    protected static async Task WaitUntilUncovered(CancellationToken cancel) =>
        await Wait.While(() => Service.Get<ILoadingTransitionService>().IsCovering, cancel);

    void EndRefresh()
    {
        refreshing?.Cancel();
        slidingCards = 0;
        HideAllInstantiatedPoolObjects();
    }
}

/// <summary>Points at the first card that can be opened, and waits for the click on it.</summary>
public sealed class WaitTapFirstTaskButton_FTUEStep : WaitClickButton_FTUEStep
{
    [Authored] bool bonusTaskOnly = false, customisationTaskList = false;

    PNL_BaseTaskSelection List =>
        Panels.GetPanel<PNL_BaseTaskSelection>(customisationTaskList ? UIPanelIds.CustomisationTaskSelection : UIPanelIds.TaskSelection);

    protected override async Task<SceneObject?> GetDarkenatorTarget(string darkenatorId)
    {
        var list = List;
        do
        {
            await Wait.Until(() =>
                list.CurrentState == UIPanel.PanelOnState && list.Object.GetComponentInChildren<UI_TaskButton>() != null);
            await Wait.NextFrame();
            await Wait.While(() => list.Object.GetComponentsInChildren<UI_TaskButton>().Any(card => card.IsMoving));
        }
        while (list.CurrentState != UIPanel.PanelOnState);      // it was closed meanwhile
        return list.Object.GetComponentsInChildren<UI_TaskButton>().FirstOrDefault(CanBeOpened)?.Object
            ?? throw new InvalidOperationException(
                $"{nameof(WaitTapFirstTaskButton_FTUEStep)} failed because either no active UI_TaskButtons "
                + "could be located, or it is not possible to view any of these tasks currently.");
    }

    protected override async Task Run(CancellationToken cancellationToken)
    {
        var list = List;
        (list.ToggleScrollRectEnabled, list.ScrollRectPosition) = (false, 1);
        try { await base.Run(cancellationToken); }
        finally { list.ToggleScrollRectEnabled = true; }
    }

    bool CanBeOpened(UI_TaskButton card) =>
        card.TaskViewableStatus is PNL_TaskSelection.TaskViewStatus.CanViewButMustPurchase
            or PNL_TaskSelection.TaskViewStatus.CanViewPurchaseNotNeeded
        && (!bonusTaskOnly || card.Task!.taskType == TaskNode.TaskType.BonusTask);
}

/// <summary>Keeps the player in the task list until it is next opened.</summary>
public sealed class DisableTaskMenuCloseButton_FTUEStep : FTUEStep
{
    protected override Task Run(CancellationToken cancellationToken)
    {
        Panels.GetPanel<ITaskSelectionPanel>(UIPanelIds.TaskSelection).ToggleCloseButtonEnabled(false);
        return Task.CompletedTask;
    }
}
