using System.Text.RegularExpressions;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using static Veyra.Server.Narrative;

namespace Veyra.DailyGoals;

// Goals that are reached in the story.

/// <summary>Furnishing doesn't count.</summary>
public sealed class CompleteNarrativeTasks_GoalGenerator : GoalGenerator
{
    [Authored] bool bonusTasks;

    protected override string Mode => "TasksMenu";

    public override bool IsValid(Goal goal) => StoryGoesOn;

    protected override IEnumerable<string> GoalIds() => [bonusTasks ? "NarrativeTask_B" : "NarrativeTask_S"];

    protected override void Listen(Goal goal) => CountEach<TaskCompletedEvent>(goal, task =>
        task.BonusTask == bonusTasks
        && task.NarrativeBranchID is nameof(NarrativeMode.MarenNarrative) or nameof(NarrativeMode.OdileNarrative));
}

public sealed class MakeDialogueChoice_GoalGenerator : GoalGenerator
{
    protected override string Mode => "TasksMenu";

    public override bool IsValid(Goal goal) => StoryGoesOn;

    protected override IEnumerable<string> GoalIds() => ["Dialogue_Choices"];

    protected override void Listen(Goal goal) => CountEach<MultiChoiceSelectedEvent>(goal, _ => true);
}

/// <summary>Offers the next milestone of the main story.</summary>
public sealed partial class NarrativeProgress_GoalGenerator : GoalGenerator
{
    public sealed class NarrativeMilestone
    {
        /// <summary>Whether it is reached at the end of its chapter rather than with its task.</summary>
        public bool OnlyChapter;

        public int Chapter;
        public string TaskId = "";

        /// <summary>Replaces the generator's own text.</summary>
        public LocID Description = new();

        internal string GoalId => $"{Chapter}_{TaskId}";
    }

    [Authored] List<NarrativeMilestone> milestones = [];

    internal IReadOnlyList<NarrativeMilestone> Milestones => milestones;

    protected override string Mode => "TasksMenu";

    static int PresentChapter => ServerService.User.CurrentMainStoryChapter;

    public override bool IsOwnGoal(Goal goal) => IdPattern.IsMatch(goal.Id);

    /// <summary>A milestone that was reached stays until it is claimed, even if the story ends with it.</summary>
    public override bool IsValid(Goal goal) =>
        milestones.Exists(milestone => milestone.TaskId == TaskOf(goal)) && StoryGoesOn;

    /// <summary>Also true if the player has got past it without its being counted.</summary>
    public override bool GoalIsClaimable(Goal goal) => goal.Amt < 1 || ChapterOf(goal) < PresentChapter;

    public override LocID GetGoalLocId(Goal goal) =>
        MilestoneOf(goal) is { Description.locId: not 0 } milestone ? milestone.Description : base.GetGoalLocId(goal);

    public override LocSubstring[] GetLocSubStrings(Goal goal) => [$"{ChapterOf(goal)}"];

    protected override IEnumerable<string> GoalIds() => milestones.Where(LiesAhead).Take(1).Select(milestone => milestone.GoalId);

    protected override void Listen(Goal goal)
    {
        if (MilestoneOf(goal) is { OnlyChapter: true })
            CountEach<ChapterCompleteEvent>(goal, chapter => chapter.chapterID == ChapterOf(goal));
        else CountEach<TaskCompletedEvent>(goal, task => task.TaskId == TaskOf(goal));
    }

    static bool LiesAhead(NarrativeMilestone milestone) => milestone.Chapter > PresentChapter
        || milestone.Chapter == PresentChapter && !Service.Get<ITaskSystemService>().HasCompletedTask(milestone.TaskId);

    static int ChapterOf(Goal goal) => int.TryParse(IdPattern.Match(goal.Id).Groups[1].Value, out int chapter) ? chapter : 0;

    static string TaskOf(Goal goal) => IdPattern.Match(goal.Id).Groups[2].Value;

    NarrativeMilestone? MilestoneOf(Goal goal) => milestones.Find(milestone => milestone.GoalId == goal.Id);

    [GeneratedRegex(@"(\d+)_(Task_[a-zA-Z0-9\-]+)")]
    private static partial Regex IdPattern { get; }
}

/// <summary>Done when the day's goals are. It must not be a daily goal itself, or it would wait for itself.</summary>
public sealed class CompleteDailyGoals_GoalGenerator : GoalGenerator
{
    protected override string Mode => "TasksMenu";

    static bool AnyIsOpen => Service.Get<GoalService>().GetUncompletedDailyGoals() > 0;

    public override bool IsValid(Goal goal) => AnyIsOpen;

    public override LocSubstring[] GetLocSubStrings(Goal goal) => [];

    protected override IEnumerable<string> GoalIds() => ["CompleteDaily"];

    protected override void Listen(Goal goal) => Count<GoalCompletedEvent>(goal, _ => AnyIsOpen ? 0 : goal.Amt);
}
