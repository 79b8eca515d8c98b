using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.Events;
using Veyra.Scripts;
using Veyra.Server;
using Veyra.TaskSystem;

namespace Veyra.UI;

// Work that takes a while and blocks everything else: paying for a task or a gate, and leaving a finished chapter.
public sealed partial class PNL_TaskSelection
{
    public enum TasksMenuState
    {
        Idle, ChapterCompleteChecklist, FillInStars, FillInGateStars, UnlockChapterGate, GoToSelectedTask,
    }

    const int OtherTaskTitle = 320004198, OtherTaskBody = -937111825, NotOpenedBody = -1703313685;
    const int LastChanceTitle = 659145675, LastChanceBody = -508380804, GateText = -778155382;

    const float SecondsUntilStarsAreHeard = 0.15f;

    static readonly Color bonusTaskColour = Color.Parse("#B53C97");

    [Authored] ChapterGate gate = null!;

    readonly FlyoutParticles stars =
        new() { Size = 0.9f, FlyTime = 0.62f, FlyEasing = 2.5f, EmitRate = 1, EmitCooldown = 0.09f, RandomRotation = 25 };

    /// <summary>Cancelled when the binder is closed, along with anything in progress there.</summary>
    CancellationTokenSource visit = new();

    bool hasTriedFreeUnlock;

    public TasksMenuState CurrentMenuState { get; private set; }

    static bool IsGated => PlayerStory.Narrative.CheckIsChapterLocked(ignoreFeatureToggle: true);

    internal static bool IsGateShown => IsGated && PlayerStory.Branch.StoryChapter != TaskSystemService.FirstChapter;

    static int UnlockCost => TaskSystemService.UnlockCost;

    public override bool OnValidTaskButtonClicked(UI_TaskButton taskButton)
    {
        if (CurrentMenuState != TasksMenuState.Idle)
        {
            EngineLog.Warning($"Not accepting task button click as not in idle state, in state: {CurrentMenuState}");
            return false;
        }
        if (taskButton.Task is not { } task || taskButton.TaskHierarchyStatus == UI_TaskButton.TaskHierarchyType.CompletedTask)
            return false;
        bool mayBegin = taskButton.TaskViewableStatus is TaskViewStatus.CanViewButMustPurchase or TaskViewStatus.CanViewPurchaseNotNeeded;
        if (!mayBegin || !task.WillCompletingTaskExpireBonusTask(out var bonusTask))
        {
            TryGoToSelectedTask(taskButton);
            return true;
        }
        var warning = new LocStruct(LastChanceBody, [bonusTask!.taskDisplayName], [bonusTaskColour]);
        UIPanelService.GetPopup(UIPopupIds.PopupYesNo).SetTitle(LastChanceTitle).SetBodyText(warning).ShowPopupOnTop(answer =>
        {
            if (answer == PopupResult_Confirm && Object.ActiveSelf) TryGoToSelectedTask(taskButton);
        });
        return false;
    }

    public void UI_UnlockStarGate()
    {
        if (CurrentMenuState != TasksMenuState.Idle) return;
        if (!IsGated) throw new InvalidOperationException("Chapter is not locked!");
        if (Narrative.StarGateFeatureEnabled && PlayerStory.Stars < UnlockCost) GoToMatch3();
        else if (!IsGateShown) UnlockChapter().Forget();
        else RunUntilIdle(OpenGate).Forget();
    }

    void BeginVisit() => (visit, CurrentMenuState, hasTriedFreeUnlock) = (new(), TasksMenuState.Idle, false);

    void EndVisit() => visit.Cancel();

    void GoToMatch3() => UIPanelService.GetPopup(UIPopupIds.PopupNotEnoughStars).ShowPopupOnTop();

    void RefreshStarGate()
    {
        gate.Object.SetActive(IsGateShown);
        if (IsGateShown) gate.Show(new(GateText, [$"{PlayerStory.MainChapter}"]), UnlockCost, Narrative.StarGateFeatureEnabled);
    }

    /// <summary>For when gates are switched off. After a refusal, it doesn't ask again until the binder is next opened.</summary>
    void OpenGateForFree()
    {
        if (hasTriedFreeUnlock) return;
        hasTriedFreeUnlock = true;
        UI_UnlockStarGate();
    }

    void TryGoToSelectedTask(UI_TaskButton card)
    {
        switch (card.TaskViewableStatus)
        {
            case TaskViewStatus.CanViewButMustPurchase when card.IsAffordable:
            case TaskViewStatus.CanViewPurchaseNotNeeded:
                RunUntilIdle(cancel => GoToSelectedTask(card, cancel)).Forget();
                break;
            case TaskViewStatus.CanViewButMustPurchase or TaskViewStatus.NotEnoughCurrency:
                GoToMatch3();
                break;
            case TaskViewStatus.AnotherTaskIsActive:
                UIPanelService.GetPopup(UIPopupIds.PopupDefault).SetTitle(OtherTaskTitle).SetBodyText(OtherTaskBody).ShowPopupOnTop();
                break;
        }
    }

    /// <summary>However the work ends, the binder can be used again afterwards, and the purse is correct.</summary>
    async Task RunUntilIdle(Func<CancellationToken, Task> work)
    {
        var cancel = visit.Token;
        try { await work(cancel); }
        catch (OperationCanceledException) when (cancel.IsCancellationRequested) { }
        finally
        {
            PNL_Currency.ToggleAutoRefreshEnabled(true);
            PNL_Currency.Refresh();
            if (!cancel.IsCancellationRequested) CurrentMenuState = TasksMenuState.Idle;
        }
    }

    async Task GoToSelectedTask(UI_TaskButton card, CancellationToken cancel)
    {
        var (task, cost) = (card.Task!, card.CostForEntry);
        bool mustPay = card.TaskViewableStatus == TaskViewStatus.CanViewButMustPurchase;
        if (task.customisationTask)
        {
            await Furnish(task, mustPay);
            return;
        }
        CurrentMenuState = TasksMenuState.FillInStars;
        if (mustPay) await FlyStars(cost, card.StarsCurrencyTextTransform, cancel);

        CurrentMenuState = TasksMenuState.GoToSelectedTask;
        var transitions = Service.Get<ILoadingTransitionService>();
        try
        {
            await transitions.StartTransition(LoadingTransitionId.EnterNarrativeTask);
            await Service.Get<TaskNavigationService>().OpenNarrativeTask(task, mustPay, showLoadingScreen: false, cost);
        }
        catch (Exception error) { EngineLog.Exception(error, this); }

        // A scene that opens closes the binder while the screen is covered.
        await WaitUntilUncovered(cancel);
        cancel.ThrowIfCancellationRequested();
        Refresh();
        UIPanelService.GetPopup(UIPopupIds.PopupDefault).SetTitle(FailureTexts.ErrorTitle).SetBodyText(NotOpenedBody).ShowPopupOnTop();
    }

    async Task OpenGate(CancellationToken cancel)
    {
        CurrentMenuState = TasksMenuState.FillInGateStars;
        var flight = FlyStars(Narrative.StarGateFeatureEnabled ? UnlockCost : 0, gate.Seal, cancel);
        await Task.WhenAll(flight, AsyncCall.Try(UnlockChapter(), showErrorPopupOnFail: false, rethrowException: false));
        cancel.ThrowIfCancellationRequested();
        if (IsGated)
        {
            UIPanelService.GetPopup(UIPopupIds.PopupDefault)
                .SetTitle(FailureTexts.ErrorTitle).SetBodyText("Tasks_SealHeld").ShowPopupOnTop();
            return;
        }
        await ShowUnlockChapterAnimation(cancel);
    }

    async Task ShowUnlockChapterAnimation(CancellationToken cancel)
    {
        CurrentMenuState = TasksMenuState.UnlockChapterGate;
        EventManager.Fire("NewChapterReveal", this);
        await gate.Burst(cancel);
        Refresh();
        EmbeddedScriptService.TriggerSignpost(EmbeddedScriptSignpost.OnEnterTaskMenu);
    }

    async Task UnlockChapter()
    {
        Dictionary<string, object?> arguments = new()
        {
            ["ChapterID"] = PlayerStory.Branch.StoryChapter,
            ["ReduceCostEnabled"] = Tasks.ApplyNarrativeCostReduction,
        };
        if (!Narrative.StarGateFeatureEnabled) arguments["ForceFree"] = true;
        var asked = visit;
        await AsyncCall.TrySaveProgress(() => PlayerStory.User.RunInventoryUpdateServerScript("Entity-UnlockChapter", new(arguments)));
        EventManager.Fire(this, new ChapterGateUnlockedEvent());

        // The binder was closed and opened again meanwhile, and shows the seal.
        if (visit != asked && !visit.IsCancellationRequested && CurrentMenuState == TasksMenuState.Idle) Refresh();
    }

    /// <summary>Only animates the stars. The purse is counted down by hand until the work that they pay for is done.</summary>
    async Task FlyStars(int count, Transform target, CancellationToken cancel)
    {
        if (count < 1) return;
        int before = PlayerStory.Stars;
        var purse = PNL_Currency.Instance.StarsContainer.Transform;
        PNL_Currency.ToggleAutoRefreshEnabled(false);
        stars.SetSprite(Service.Get<UIIconService>().GetCurrencyIcon(Currency.StarsCode));
        (stars.Parent, stars.StartTarget, stars.EndTarget, stars.MaxParticles) = (Transform, purse, target, count);
        stars.OnParticlesDestroyed = (_, _) => target.PunchScale(new(0.12f), 0.09f, vibrato: 1);
        var flight = stars.SpawnFlyoutParticles(count, gone => PNL_Currency.SetCurrencyAmount(Currency.StarsCode, before - gone), cancel);
        await Wait.Seconds(SecondsUntilStarsAreHeard, cancel);
        EventManager.Fire(this, new StarSpendFlyoutEvent { StarPFXCount = count });
        await flight;
        cancel.ThrowIfCancellationRequested();
    }

    async Task CompleteChapter()
    {
        CurrentMenuState = TasksMenuState.ChapterCompleteChecklist;
        var cancel = visit.Token;
        await Wait.NextFrame();
        if (cancel.IsCancellationRequested) return;
        CurrentMenuState = TasksMenuState.Idle;
        Tasks.ChapterStatus = StatusOfChapter.ChapterFinishedViaTasksMenu;
        EventManager.Fire(this, new TasksMenuChapterCompletedEvent());
        FSM_TaskMenu.FSM.ChangeState(FSM_TaskMenu.ChapterComplete);
    }

    /// <summary>The menu's state machine is still showing this panel, and can't change state before the next frame.</summary>
    async Task HandOver(string state)
    {
        var cancel = visit.Token;
        await Wait.NextFrame();
        if (!cancel.IsCancellationRequested) FSM_TaskMenu.FSM.ChangeState(state);
    }
}
