using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Server;
using Veyra.TaskSystem;
using static Veyra.Server.Narrative;

namespace Veyra.Progression;

/// <summary>What levels pay beyond their coins.</summary>
public interface IProgressionSystem
{
    LinkedList<Reward> FetchMatch3LevelRewards(int match3Level, bool includeUnlocks);
}

/// <summary>What chapters, tasks and levels pay, and which styles they put on sale.</summary>
public sealed class ProgressionSystem : SettingsAsset, IProgressionSystem
{
    /// <summary>How far a player has come.</summary>
    public struct ProgressionDataStruct
    {
        /// <param name="completedTasks">A 1 or a 0 for each task of the chapter.</param>
        public record struct StoryChapterProgression(int storyChapter, string completedTasks);

        public Dictionary<NarrativeMode, StoryChapterProgression> storyChapterProgression;
        public int match3Level;
    }

    public sealed class ChapterProgressionContainer
    {
        public RewardsContainer chapterRewards = new();
        public UnlocksContainer chapterUnlocks = new();

        /// <summary>By task index.</summary>
        public TaskProgressionContainer[] taskProgressionContainers = [];
    }

    public sealed class TaskProgressionContainer
    {
        public RewardsContainer TaskRewards = new();
        public UnlocksContainer TaskUnlocks = new();

        /// <summary>A task that unlocks nothing is written as its rewards alone.</summary>
        public static TaskProgressionContainer Parse(string rewards) => new() { TaskRewards = RewardsContainer.Parse(rewards) };
    }

    public sealed class Match3ProgressionContainer
    {
        public int levelIndex;
        public RewardsContainer levelRewards = new();
        public UnlocksContainer levelUnlocks = new();
    }

    /// <summary>The branches whose progress pays. The nights pay within their scenes.</summary>
    public static readonly IReadOnlyList<NarrativeMode> PayingBranches =
        [NarrativeMode.MarenNarrative, NarrativeMode.CustomisationNarrative];

    /// <summary>The tasks that are paid for here. They know the prizes for furnishing too.</summary>
    public StoryTaskGraph? tasks;

    /// <summary>What a task of the main story pays for each star that it costs, beside what is listed for it.</summary>
    public int coinsPerStar;

    /// <summary>The main story, by chapter.</summary>
    public ChapterProgressionContainer[] chapterProgressionContainers = [];

    [NotAuthored] public ChapterProgressionContainer[] decorationChapterProgressionContainers = [];

    public Match3ProgressionContainer[] match3ChapterProgressionContainers = [];

    /// <summary>Styles that no chapter and no level puts on sale, whatever they list.</summary>
    public UnlocksContainer permaLockedItemsContainer = new();

    /// <summary>What the first three tasks of chapter 1 pay for players who are taught to decorate first.</summary>
    public RewardsContainer FtueOrderABTestC1T0Reward = new(), FtueOrderABTestC1T1Reward = new(), FtueOrderABTestC1T2Reward = new();

    bool forceAllNarrativeConditionsUnlocked;

    public static bool Match3SpecialRewardsEnabled => PlayerStory.IsSwitchedOn("match3_special_rewards");

    /// <summary>Empty for a branch that pays nothing.</summary>
    public ChapterProgressionContainer[] ChaptersOf(NarrativeMode? branch) => branch switch
    {
        NarrativeMode.MarenNarrative => chapterProgressionContainers,
        NarrativeMode.CustomisationNarrative => decorationChapterProgressionContainers,
        _ => [],
    };

    public LinkedList<Reward> FetchMatch3LevelRewards(int match3Level, bool includeUnlocks) =>
        new(Match3SpecialRewardsEnabled ? ListLevelRewards(match3Level, includeUnlocks) : []);

    /// <summary>What a level pays while special rewards are on.</summary>
    public IEnumerable<Reward> ListLevelRewards(int match3Level, bool includeUnlocks) =>
        from level in match3ChapterProgressionContainers
        where level.levelIndex == match3Level
        let paid = level.levelRewards.Those(level.levelRewards.cashReward, level.levelRewards.premiumCurrencyReward)
        from reward in includeUnlocks ? paid.Concat(level.levelUnlocks.All) : paid
        select reward;

    /// <summary>Null for a task that isn't listed.</summary>
    public RewardsContainer? FetchRewardsForTask(TaskNode task) =>
        EntryOf(task, out int chapter, out int index) is { } entry ? RewardsOf(entry, chapter, index) : null;

    public int FetchReputationEarnedForTask(TaskNode task) => FetchRewardsForTask(task)?.reputationReward.itemInfo.Amount ?? 0;

    public NarrativeProgressionItem[]? FetchProgressUnlocksForTask(TaskNode task) => FetchRewardsForTask(task)?.match3BoosterRewards;

    public bool DoesTaskUnlockNewRewards(TaskNode task) => task.TaskNarrativeBranchMode is null
        ? throw new InvalidOperationException($"Cannot find progression rewards for {task}")
        : EntryOf(task, out _, out _) is { } entry && (entry.TaskRewards.All.Any() || entry.TaskUnlocks.All.Any());

    public List<Reward> GetRewardsForProgressRange(ProgressionDataStruct previous, ProgressionDataStruct current)
    {
        FetchNarrativeProgressRewardsAndUnlocksForRange(previous, current, out var rewards, out _);
        return rewards;
    }

    public List<Reward> GetUnlocksForProgressRange(ProgressionDataStruct previous, ProgressionDataStruct current)
    {
        FetchNarrativeProgressRewardsAndUnlocksForRange(previous, current, out _, out var unlocks);
        return unlocks;
    }

    /// <summary>
    /// What the chapters bring that were left between two points, and the tasks that the player has completed since the first.
    /// </summary>
    public void FetchNarrativeProgressRewardsAndUnlocksForRange(ProgressionDataStruct previous, ProgressionDataStruct current,
        out List<Reward> rewards, out List<Reward> unlocks)
    {
        (rewards, unlocks) = ([], []);
        foreach (var branch in PayingBranches)
        {
            if (!previous.storyChapterProgression.TryGetValue(branch, out var from)) continue;
            if (!current.storyChapterProgression.TryGetValue(branch, out var to)) continue;
            var chapters = ChaptersOf(branch).Index().Take(to.storyChapter + 1).Skip(from.storyChapter).ToList();
            foreach (var (_, left) in chapters.Where(chapter => chapter.Index < to.storyChapter))
            {
                var paid = left.chapterRewards;
                rewards.AddRange(paid.Those(paid.cashReward, paid.reputationReward, paid.premiumCurrencyReward));
                unlocks.AddRange(left.chapterUnlocks.All);
            }
            var season = chapters;
        foreach (var (number, chapter) in season)
                foreach (var (index, task) in chapter.taskProgressionContainers.Index())
                {
                    bool wasCompleted = number == from.storyChapter && from.completedTasks.ElementAtOrDefault(index) == '1';
                    if (wasCompleted || !PlayerStory.Narrative.HasTaskBeenCompleted(number, index, branch)) continue;
                    rewards.AddRange(RewardsOf(task, number, index).All);
                    unlocks.AddRange(task.TaskUnlocks.All);
                }
        }
        unlocks.RemoveAll(style => IsItemPermalocked(style.Type, style.Id));
    }

    public bool IsItemPermalocked(RewardType itemType, string itemId) =>
        itemType != RewardType.CharacterStyle || permaLockedItemsContainer.Contains(itemId);

    /// <summary>Whether the player has yet to come to where a style, or its twin for the other figure, goes on sale.</summary>
    public bool IsLockedStyle(string styleId) => styleId != @"N\A" && FindLock(styleId) is { IsOpen: false };

    /// <summary>Whether a style goes on sale with the end of a chapter other than the prologue.</summary>
    public bool TryGetStyleUnlockedChapter(string styleId, out int chapterIndex) => (chapterIndex = FindLock(styleId)?.Chapter ?? 0) > 0;

    public bool TryGetStyleUnlockedMatch3Level(string styleId, out int match3Level) => (match3Level = FindLock(styleId)?.Level ?? 0) > 0;

    /// <summary>For developers: puts every style on sale.</summary>
    public void ToggleForceAllNarrativeConditionsUnlocked(bool allUnlocked) => forceAllNarrativeConditionsUnlocked = allUnlocked;

    protected override void OnLoaded()
    {
        if (tasks is null) return;
        var season = chapterProgressionContainers.Index();
        foreach (var (number, chapter) in season)
        {
            var played = tasks.TaskSystemOverviewNode!.GetChapterMaster(NarrativeMode.MarenNarrative, number)?.GetAllTaskNodesForChapter()
                ?? [];
            foreach (var (task, entry) in played.Zip(chapter.taskProgressionContainers))
                entry.TaskRewards.Add(Currency.CoinsCode, coinsPerStar * task.CurrencyCost);
        }
        decorationChapterProgressionContainers = [new() { taskProgressionContainers = [.. tasks.DecorationTasks.Select(EntryOf)] }];
    }

    static TaskProgressionContainer EntryOf(DecorationTask decoration)
    {
        var entry = new TaskProgressionContainer();
        foreach (var prize in decoration.Prizes) entry.TaskRewards.Add(prize.Id, prize.Amount);
        return entry;
    }

    TaskProgressionContainer? EntryOf(TaskNode task, out int chapter, out int index)
    {
        task.GetTaskChapterAndIndex(out chapter, out index);
        return ChaptersOf(task.TaskNarrativeBranchMode).ElementAtOrDefault(chapter)?.taskProgressionContainers.ElementAtOrDefault(index);
    }

    RewardsContainer RewardsOf(TaskProgressionContainer task, int chapter, int index) =>
        chapter == 1 && index <= 2 && PlayerStory.IsSwitchedOn("decoration_ftue_order")
            ? new[] { FtueOrderABTestC1T0Reward, FtueOrderABTestC1T1Reward, FtueOrderABTestC1T2Reward }[index]
            : task.TaskRewards;

    /// <summary>What keeps a style from being sold. Chapter and level are 0 where it is something else.</summary>
    readonly record struct Lock(bool IsOpen, int Chapter = 0, int Level = 0);

    Lock? FindLock(string styleId) => forceAllNarrativeConditionsUnlocked ? new(true)
        : FindOwnLock(styleId) ?? FindOwnLock(CharacterCustomisationService.GetUnisexOptionVariant(styleId));

    Lock? FindOwnLock(string styleId) => IsItemPermalocked(RewardType.CharacterStyle, styleId) ? FindTaskLock(styleId)
        : FindChapterLock(styleId) ?? FindTaskLock(styleId) ?? FindLevelLock(styleId);

    Lock? FindChapterLock(string styleId)
    {
        foreach (var branch in PayingBranches)
            if (Array.FindIndex(ChaptersOf(branch), chapter => chapter.chapterUnlocks.Contains(styleId)) is >= 0 and var number)
                return new(number < PlayerStory.Narrative.GetChapterForNarrativeMode(branch), Chapter: number);
        return null;
    }

    Lock? FindTaskLock(string styleId)
    {
        var season = chapterProgressionContainers.Index();
        foreach (var (number, chapter) in season)
            if (Array.FindIndex(chapter.taskProgressionContainers, task => task.TaskUnlocks.Contains(styleId)) is >= 0 and var index)
                return new(number < PlayerStory.MainChapter
                    || PlayerStory.Narrative.HasTaskBeenCompleted(number, index, NarrativeMode.MarenNarrative));
        return null;
    }

    Lock? FindLevelLock(string styleId) =>
        Array.Find(match3ChapterProgressionContainers, level => level.levelUnlocks.Contains(styleId)) switch
    {
        null => null,
        _ when !Match3SpecialRewardsEnabled => new(false),
        var level => new(PlayerStory.User.CoreData.Match3Level > level.levelIndex, Level: level.levelIndex),
    };
}
