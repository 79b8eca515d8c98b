using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.StoryScenes;
using Veyra.TaskSystem;

namespace Veyra.UI;

/// <summary>A handler that never holds the story up.</summary>
public abstract class UnseenScreenHandler<NodeType> : NarrativeScreenHandler<NodeType> where NodeType : NarrativeNodeBase
{
    public override bool IsReadyToMoveOn => true;

    protected override void SetNode(NodeType node) { }
}

/// <summary>A handler whose node is a single piece of work. The story goes on when that ends, even if it fails.</summary>
public abstract class WaitingScreenHandler<NodeType> : NarrativeScreenHandler<NodeType> where NodeType : NarrativeNodeBase
{
    Task playing = Task.CompletedTask;

    public override bool IsReadyToMoveOn => playing.IsCompleted;

    protected sealed override void SetNode(NodeType node) => (playing = Play(node)).Forget();

    protected abstract Task Play(NodeType node);
}

public sealed class EndNarrativeEventScreenHandler : UnseenScreenHandler<EndNarrativeEvent>
{
    public override int Order => 0;
}

public sealed class ShowTooltipScreenHandler : UnseenScreenHandler<ShowTooltipNode>
{
    [Authored] NarrativeTooltip tooltipRef = null!;

    protected override void OnInitialise() => this.Require(tooltipRef);

    protected override void SetNode(ShowTooltipNode node) => tooltipRef.Show(node.Text, null, node.AutoHide);
}

public sealed class HideTooltipScreenHandler : UnseenScreenHandler<HideTooltipNode>
{
    [Authored] NarrativeTooltip tooltipRef = null!;

    protected override void OnInitialise() => this.Require(tooltipRef);

    protected override void SetNode(HideTooltipNode node) => tooltipRef.Hide();
}

public sealed class FTUENodeScreenHandler : WaitingScreenHandler<FTUENode>
{
    public override int Order => 12;

    protected override Task Play(FTUENode node) =>
        Service.Get<IFTUEService>().RunFTUE(node.ftueSectionId, runIfAlreadyCompleted: true, saveCoreDataOnComplete: false);
}

/// <summary>Announces a bonus task that a flag has just opened.</summary>
public sealed class NewTaskUnlockedScreenHandler : NarrativeScreenHandler<SetEventFlagNode>
{
    [Authored] UILocLabelBase taskNameTextRef = null!;

    /// <summary>Its animator closes it.</summary>
    [Authored] SceneObject popup = null!;

    public override bool IsReadyToMoveOn => !popup.ActiveSelf;

    public void UI_ClosePopup() => popup.SetActive(false);

    public override void UpdateHandler()
    {
        if (popup.ActiveSelf && StoryTap.Take()) UI_ClosePopup();
    }

    protected override void OnInitialise() => popup.GetComponent<AnimationEventHandler>()!.AnimEvent01Triggered = UI_ClosePopup;

    protected override void SetNode(SetEventFlagNode node)
    {
        UI_ClosePopup();
        var before = ListOpenTasks();
        node.ApplyEventFlagChange();
        if (ListOpenTasks().Except(before).FirstOrDefault(task => task.taskType == TaskNode.TaskType.BonusTask) is not { } opened) return;
        taskNameTextRef.Set(opened.taskDisplayName);
        popup.SetActive(true);
    }

    static List<TaskNode> ListOpenTasks() =>
        Service.Get<TaskSystemService>().GetAvailableTasksForChapter(PlayerStory.Branch.StoryChapter, filterExpired: true);
}
