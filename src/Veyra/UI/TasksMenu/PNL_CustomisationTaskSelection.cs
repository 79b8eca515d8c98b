using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Events;
using Veyra.TaskSystem;
using static Veyra.Server.Narrative;

namespace Veyra.UI;

public interface ICustomisationTaskSelectionPanel
{
    /// <summary>Ticks off the room whose last task this was, and turns to the next.</summary>
    void RunRoomCompleteAnimation(TaskNode node);
}

/// <summary>
/// The places still to furnish, room by room. They are furnished in order, each once the player has the rank for it.
/// </summary>
public sealed class PNL_CustomisationTaskSelection : PNL_BaseTaskSelection, ICustomisationTaskSelectionPanel
{
    const int OpensAtRank = 886963248, ReputationToGo = -454041452, ThisFirst = 601185802;
    const float SecondsOnFinishedRoom = 1.4f;

    [Authored] SceneObject lockedParent = null!, lockedApartmentIconParent = null!, finished = null!, nothingLeft = null!;
    [Authored] UILocLabelBase lockedLabel = null!, lockedSubheadingLabel = null!;
    [Authored] SceneObject apartmentButtonTemplate = null!, apartmentButtonParent = null!;

    /// <summary>By room id.</summary>
    [Authored] Sprite[] apartmentSprites = [];

    readonly List<UI_RoomButton> instantiatedApartmentButtons = [];
    readonly PressGuard leaving = new();
    int selectedRoomID;

    PNL_EnvironmentDecorations Decorating => UIPanelService.GetPanel<PNL_EnvironmentDecorations>();

    public override bool OnValidTaskButtonClicked(UI_TaskButton taskButton)
    {
        if (taskButton.Task is not { } task || task.CheckIfHasBeenCompleted()) return false;
        bool isNext = taskButton.TaskHierarchyStatus == UI_TaskButton.TaskHierarchyType.Normal;
        TellOfClick(isNext ? "nextTask" : "lockedTaskButton");
        if (isNext) TryGoToSelectedTask(taskButton);
        return true;
    }

    /// <summary>Returns to the decoration screen, in the room shown if the player may enter it.</summary>
    public void UI_ExitButtonClicked() => leaving.Run(async () =>
    {
        TellOfClick("closeButton");
        UI_ClosePopup_Cancel();
        int room = TaskThatLocks(selectedRoomID) is null ? selectedRoomID : PlayerStory.User.CoreData.CurrentRoom;
        await AsyncCall.Try(TaskNavigationService.EnterRoom(room), loadingScreenType: AsyncCall.LoadingScreenType.None);
        Decorating.CreateDefaultSettings();
        Decorating.SetupUI(true);
    });

    public void RunRoomCompleteAnimation(TaskNode node)
    {
        if (Object.ActiveInHierarchy) TurnToNextRoom(node.roomID).Forget();
    }

    protected override void OnTurnOn()
    {
        base.OnTurnOn();
        PNL_Currency.SetSettingsButtonVisibility(true);
        Decorating.FadeControls(visible: false);
        Select(PlayerStory.User.CoreData.CurrentRoom);
    }

    protected override void OnTurnOff()
    {
        PlayerStory.Narrative.NarrativeDialogueMode = NarrativeMode.MarenNarrative;
        Decorating.FadeControls(visible: true);
    }

    protected override async Task Redraw(CancellationToken cancel)
    {
        var inRoom = DecorationTasks.All.FindAll(task => task.roomID == selectedRoomID);
        var open = inRoom.FindAll(task => !task.CheckIfHasBeenCompleted());
        UpdateRoomButtons();
        UpdateTaskCompleted(inRoom.Count - open.Count, inRoom.Count);
        ShowPhoto(apartmentSprites.ElementAtOrDefault(selectedRoomID));
        ShowLock(TaskThatLocks(selectedRoomID) != null);
        finished.SetActive(open.Count == 0);
        nothingLeft.SetActive(open.Count == 0);
        ScrollRectPosition = 1;

        await WaitUntilUncovered(cancel);
        var next = DecorationTasks.Open;
        foreach (var task in open) GetOrAddTaskButton().ShowCustomisation(this, new(task), available: task == next);
    }

    /// <summary>The last task of the previous room, if it isn't done yet.</summary>
    static TaskNode? TaskThatLocks(int roomId) =>
        Tasks.GetLastRoomCustomisationTask(roomId - 1) is { } last && !last.CheckIfHasBeenCompleted() ? last : null;

    void TryGoToSelectedTask(UI_TaskButton card)
    {
        if (!card.IsAffordable) return;
        SetInteractable(false);
        Service.Get<ITaskNavigationService>().LoadCustomisationTask(card.Task);
    }

    void UpdateTaskCompleted(int completed, int total)
    {
        ShowProgress(completed, total);
        title.Set(VeyraServerSettings.Settings.EnvironmentSettings.RoomsSettings[selectedRoomID].Name);
    }

    void Select(int roomId)
    {
        selectedRoomID = roomId;
        Refresh();
    }

    void UpdateRoomButtons()
    {
        instantiatedApartmentButtons.Fill(DecorationTasks.All[^1].roomID + 1, apartmentButtonTemplate, apartmentButtonParent);
        foreach (var (room, button) in instantiatedApartmentButtons.Index())
            button.Show(apartmentSprites.ElementAtOrDefault(room), room == selectedRoomID, TaskThatLocks(room) is null, () => Select(room));
    }

    /// <summary>A room unlocks at the rank of its first place, but not before the previous room is done.</summary>
    void ShowLock(bool isLocked)
    {
        lockedParent.SetActive(isLocked);
        lockedApartmentIconParent.SetActive(isLocked);
        if (!isLocked) return;
        int rank = Tasks.GetFirstRoomCustomisationTask(selectedRoomID)!.CurrencyCost;
        int missing = DecorationTasks.Ranks.GetReputationFromRank(rank) - PlayerStory.User.CoreData.Reputation;
        lockedSubheadingLabel.Object.SetActive(missing > 0);
        if (missing > 0) lockedLabel.Set(OpensAtRank, [$"{rank + 1}"]);
        else lockedLabel.Set(ThisFirst, [DecorationTasks.FindWhatComesFirst(selectedRoomID)]);
        lockedSubheadingLabel.Set(ReputationToGo, [$"{missing}"]);
    }

    async Task TurnToNextRoom(int finishedRoom)
    {
        Select(finishedRoom);
        finished.Transform.LocalScale = Vector3.Zero;
        _ = finished.Transform.TweenScale(1, 0.3f).WithDelay(0.4f).WithEase(Ease.OutBack);
        await Wait.Seconds(SecondsOnFinishedRoom, Lifetime);
        if (Object.ActiveInHierarchy && selectedRoomID == finishedRoom) ANM_NextApartmentShown();
    }

    void ANM_NextApartmentShown()
    {
        Audio.Play("NewChapterReveal");
        Select(selectedRoomID + 1);
    }

    void TellOfClick(string button) =>
        EventManager.Fire(this, new UIButtonClickedEvent { ScreenName = "decorationTaskList", ButtonId = button });
}
