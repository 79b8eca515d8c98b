using System.Text.RegularExpressions;
using Larkspur.Localisation;
using Larkspur.NodeGraphs;
using Veyra.Core;
using Veyra.StoryScenes;
using static Veyra.Server.Narrative;

namespace Veyra.TaskSystem;

/// <summary>A place in a room to furnish, and the rewards for it.</summary>
public sealed record DecorationTask(TaskNode Task, params Reward[] Prizes);

/// <summary>Content that knows which places there are to furnish.</summary>
public abstract class DecorationTaskSource : SettingsAsset
{
    /// <summary>Creates the tasks, in the order in which the player reaches them.</summary>
    public abstract IEnumerable<DecorationTask> MakeTasks();
}

/// <summary>
/// The game's tasks, created from where they are defined: the heads of the screenplays, and the rooms. The scene "2-3" is the third
/// task of the season's chapter 2; "n0-1" is the first of night 0.
/// </summary>
public sealed partial class StoryTaskGraph : TaskSystemGraph
{
    public DecorationTaskSource? decorations;

    /// <summary>In the order of their chapter.</summary>
    [NotAuthored] public IReadOnlyList<DecorationTask> DecorationTasks { get; private set; } = [];

    protected override void OnLoaded()
    {
        var master = AddNode(new TaskSystemMasterNode());
        var branches = NarrativeModeValues.ToDictionary(mode => mode, _ => AddNode(new NarrativeBranchSelectionNode()));
        foreach (var (mode, branch) in branches)
            master.Connect(TaskSystemMasterNode.PortOf(mode), branch, NarrativeBranchSelectionNode.MasterPort);

        foreach (var chapter in ReadHeads().OrderBy(head => head.Place).GroupBy(head => (head.Branch, head.Chapter)))
            branches[chapter.Key.Branch].SetChapter(chapter.Key.Chapter, ChapterOf([.. chapter]));

        DecorationTasks = [.. (decorations?.MakeTasks() ?? []).OrderBy(decoration => decoration.Task.CurrencyCost)];
        foreach (var decoration in DecorationTasks) decoration.Task.customisationTask = true;
        var rooms = TaskChapterGraph.Of(new() { isCustomisationTasks = true }, DecorationTasks.Select(decoration => decoration.Task));
        branches[NarrativeMode.CustomisationNarrative].SetChapter(0, rooms);
    }

    /// <exception cref="ContentException">Contains the errors in all heads.</exception>
    static List<Head> ReadHeads()
    {
        var names = new StoryNames();
        List<Head> heads = [];
        List<ContentException> faults = [];
        foreach (var play in Screenplay.LoadAll().Where(play => play.Head.Count > 0))
            try { heads.Add(new(play, names)); }
            catch (ContentException fault) { faults.Add(fault); }
        return faults.Count == 0 ? heads : throw ContentException.Of(faults);
    }

    static TaskChapterGraph ChapterOf(List<Head> heads)
    {
        var tasks = heads.ConvertAll(head => head.Task);
        var chapter = heads[0].MakeChapter();
        int pairs = tasks.Count(task => task.showAsOrSplit) / 2;
        if (pairs > 0) chapter.tasksInChapter = tasks.Count(task => task.taskType == TaskNode.TaskType.StandardTask) - pairs;
        var graph = TaskChapterGraph.Of(chapter, tasks);
        foreach (var (head, task) in heads.Zip(tasks)) head.MakeCondition(graph, heads)?.Feed(task, TaskNode.ViewablePort);
        return graph;
    }

    sealed partial class Head
    {
        readonly Screenplay play;
        readonly StoryNames names;

        public Head(Screenplay play, StoryNames names)
        {
            (this.play, this.names) = (play, names);
            var name = TaskName().Match(play.Name);
            if (!name.Success)
                throw play.Head[0].Fault("Only a scene with a name like \"2-3\" or \"n0-1\" can be a task. Rename it, or remove its head.");
            Branch = name.Groups["night"].Success ? NarrativeMode.OdileNarrative : NarrativeMode.MarenNarrative;
            (Chapter, Place) = (int.Parse(name.Groups["chapter"].Value), int.Parse(name.Groups["place"].Value));
            Task = MakeTask();
        }

        public NarrativeMode Branch { get; }

        public int Chapter { get; }

        public int Place { get; }

        public TaskNode Task { get; }

        TaskNode MakeTask()
        {
            var (cost, room, bonus) = (Get("@cost"), Get("@room"), Find("@bonus"));
            var giver = names.Actor(Get("@giver"), Get("@giver").Subject);
            return new()
            {
                uniqueTaskId = play.Name,
                dialogueSceneAddress = play.Address,
                taskDisplayName = TextOf("@title"),
                taskDescription = TextOf("@about"),
                currencyCost = cost.WholeNumber(cost.Subject),
                taskCharacterDisplay = giver.scriptName,
                hubEnvironmentId = room.Subject == StoryNames.Home ? "" : names.Place(room, room.Subject).environmentId,
                showAsOrSplit = Find("@either") != null,
                taskType = bonus is null ? TaskNode.TaskType.StandardTask : TaskNode.TaskType.BonusTask,
                taskExpireTimeHours = bonus?.Number(bonus.Subject) ?? 0,
            };
        }

        public ChapterMasterNode MakeChapter()
        {
            var room = Get("@room");
            return new()
            {
                chapterTitleTextLocId = TextOf("@chapter"),
                chapterDescriptionHeaderTextLocId = TextOf("@question"),
                chapterDescriptionBodyTextLocId = TextOf("@summary"),
                chapterBackgroundIcon = names.Place(room, room.Subject == StoryNames.Home ? StoryNames.FirstHome : room.Subject)
                    .environmentBackground2D,
                chapterClueIcon = Find("@clue") is { } clue ? PictureOf(clue) : null,
            };
        }

        /// <summary>The condition for showing the task; null if it can be seen from the beginning.</summary>
        public ConditionalNode? MakeCondition(NodeGraph graph, List<Head> chapter)
        {
            List<ConditionalNode> conditions = [];
            if (Find("@after") is { } after) conditions.Add(graph.AnyOf(after.Subject.Split(" or ").Select(name => IsDone(after, name))));
            if (Find("@either") is { } either) conditions.Add(graph.Not(IsDone(either, either.Subject)));
            return conditions.Count > 0 ? graph.AllOf(conditions) : null;

            ConditionalNode IsDone(Statement at, string name)
            {
                at.OneOf(name, "another task of this chapter", [.. chapter.Where(other => other != this).Select(other => other.play.Name)]);
                return graph.AddNode(new TaskCompletedConditionalNode { taskId = TaskNode.IdOf(name) });
            }
        }

        static Sprite PictureOf(Statement statement)
        {
            try { return ContentCatalogue.Load<Sprite>(statement.Subject); }
            catch (ContentException fault) { throw fault.At(statement.File, statement.LineNumber); }
        }

        Statement? Find(string keyword) => play.Head.Find(statement => statement.Keyword == keyword);

        Statement Get(string keyword) => Find(keyword) ?? throw play.Head[^1].Fault($"{keyword} is missing from the head.");

        LocID TextOf(string keyword) => play.IdOf(Get(keyword));

        [GeneratedRegex(@"^(?<night>n)?(?<chapter>\d{1,3})-(?<place>\d{1,3})$")]
        private static partial Regex TaskName();
    }
}
