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
    /// <summary>A player's progress.</summary>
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

        /// <summary>A task that unlocks nothing is written as just its rewards.</summary>
        public static TaskProgressionContainer Parse(string rewards) => new() { TaskRewards = RewardsContainer.Parse(rewards) };
    }

    public sealed class Match3ProgressionContainer
    {
        public int levelIndex;
        public RewardsContainer levelRewards = new();
        public UnlocksContainer levelUnlocks = new();
    }

    public sealed class PermaLockedItemsContainer
    {
        public UnlocksContainer AllPermaLockedItems = new();
    }

    /// <summary>The branches whose progress pays. The nights pay within their scenes.</summary>
    public static readonly IReadOnlyList<NarrativeMode> PayingBranches =
        [NarrativeMode.MarenNarrative, NarrativeMode.CustomisationNarrative];

    /// <summary>The tasks that these rewards are for. They also define the prizes for furnishing.</summary>
    public StoryTaskGraph? tasks;

    /// <summary>What a task of the main story pays for each star that it costs, in addition to its listed rewards.</summary>
    public int coinsPerStar;

    /// <summary>The main story, by chapter.</summary>
    public ChapterProgressionContainer[] chapterProgressionContainers = [];

    [NotAuthored] public ChapterProgressionContainer[] decorationChapterProgressionContainers = [];

    public Match3ProgressionContainer[] match3ChapterProgressionContainers = [];

    /// <summary>Styles that no chapter and no level puts on sale, whatever they list.</summary>
    public PermaLockedItemsContainer permaLockedItemsContainer = new();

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
    /// What the chapters completed between two points bring, and the tasks that the player has completed since the first.
    /// </summary>
    public void FetchNarrativeProgressRewardsAndUnlocksForRange(ProgressionDataStruct previous, ProgressionDataStruct current,
        out List<Reward> rewards, out List<Reward> unlocks)
    {
        (rewards, unlocks) = ([], []);
        foreach (var branch in PayingBranches)
        {
            if (!previous.storyChapterProgression.TryGetValue(branch, out var from)) continue;
            if (!current.storyChapterProgression.TryGetValue(branch, out var to)) continue;
            var chapters = ChaptersOf(branch);
            for (int number = from.storyChapter; number < Math.Min(to.storyChapter, chapters.Length); number++)
            {
                var paid = chapters[number].chapterRewards;
                rewards.AddRange(paid.Those(paid.cashReward, paid.reputationReward, paid.premiumCurrencyReward));
                unlocks.AddRange(chapters[number].chapterUnlocks.All);
            }
            for (int number = from.storyChapter; number <= Math.Min(to.storyChapter, chapters.Length - 1); number++)
            {
                var tasks = chapters[number].taskProgressionContainers;
                for (int index = 0; index < tasks.Length; index++)
                {
                    bool wasCompleted = number == from.storyChapter && from.completedTasks.ElementAtOrDefault(index) == '1';
                    if (wasCompleted || !PlayerStory.Narrative.HasTaskBeenCompleted(number, index, branch)) continue;
                    rewards.AddRange(RewardsOf(tasks[index], number, index).All);
                    unlocks.AddRange(tasks[index].TaskUnlocks.All);
                }
            }
        }
        unlocks.RemoveAll(style => IsItemPermalocked(style.Type, style.Id));
    }

    public bool IsItemPermalocked(RewardType itemType, string itemId) =>
        itemType != RewardType.CharacterStyle || permaLockedItemsContainer.AllPermaLockedItems.Contains(itemId);

    public bool IsLockedStyle(string styleId) => styleId != @"N\A" && CheckIfItemUnlocked(styleId, out _, out _);

    /// <summary>Whether a style goes on sale at the end of a chapter other than the prologue.</summary>
    public bool TryGetStyleUnlockedChapter(string styleId, out int chapterIndex)
    {
        CheckIfItemUnlocked(styleId, out chapterIndex, out _);
        return chapterIndex > 0;
    }

    public bool TryGetStyleUnlockedMatch3Level(string styleId, out int match3Level)
    {
        CheckIfItemUnlocked(styleId, out _, out match3Level);
        return match3Level > 0;
    }

    /// <summary>Finds the chapter or level with which a style, or its twin for the other figure, goes on sale; 0 for none.</summary>
    /// <returns>True while the style is still locked.</returns>
    public bool CheckIfItemUnlocked(string styleId, out int unlockedStoryChapter, out int unlockedMatch3Level)
    {
        unlockedStoryChapter = unlockedMatch3Level = 0;
        if (forceAllNarrativeConditionsUnlocked) return false;
        string twin = CharacterCustomisationService.GetUnisexOptionVariant(styleId);
        bool? isOpen = HasMetConditions(styleId, ref unlockedStoryChapter, ref unlockedMatch3Level)
            ?? HasMetConditions(twin, ref unlockedStoryChapter, ref unlockedMatch3Level);
        return isOpen == false;
    }

    /// <summary>For developers: puts every style on sale.</summary>
    public void ToggleForceAllNarrativeConditionsUnlocked(bool allUnlocked) => forceAllNarrativeConditionsUnlocked = allUnlocked;

    protected override void OnLoaded()
    {
        if (tasks is null) return;
        var overview = tasks.TaskSystemOverviewNode!;
        foreach (var (number, chapter) in chapterProgressionContainers.Index())
        {
            var played = overview.GetChapterMaster(NarrativeMode.MarenNarrative, number)?.GetAllTaskNodesForChapter() ?? [];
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

    // Each of these returns null for a style that it doesn't list.

    bool? HasMetConditions(string styleId, ref int chapter, ref int level) => IsItemPermalocked(RewardType.CharacterStyle, styleId)
        ? HasMetNarrativeTaskConditions(styleId)
        : HasMetNarrativeProgressionConditions(styleId, ref chapter) ?? HasMetNarrativeTaskConditions(styleId)
            ?? HasMetMatch3LevelCondition(styleId, ref level);

    bool? HasMetNarrativeProgressionConditions(string styleId, ref int unlockedChapter)
    {
        foreach (var branch in PayingBranches)
        {
            int number = Array.FindIndex(ChaptersOf(branch), chapter => chapter.chapterUnlocks.Contains(styleId));
            if (number < 0) continue;
            unlockedChapter = number;
            return number < PlayerStory.Narrative.GetChapterForNarrativeMode(branch);
        }
        return null;
    }

    bool? HasMetNarrativeTaskConditions(string styleId)
    {
        foreach (var (number, chapter) in chapterProgressionContainers.Index())
        {
            int index = Array.FindIndex(chapter.taskProgressionContainers, task => task.TaskUnlocks.Contains(styleId));
            if (index < 0) continue;
            if (number != PlayerStory.MainChapter) return number < PlayerStory.MainChapter;
            return PlayerStory.Narrative.HasTaskBeenCompleted(number, index, NarrativeMode.MarenNarrative);
        }
        return null;
    }

    bool? HasMetMatch3LevelCondition(string styleId, ref int unlockedLevel)
    {
        if (Array.Find(match3ChapterProgressionContainers, entry => entry.levelUnlocks.Contains(styleId)) is not { } level) return null;
        if (!Match3SpecialRewardsEnabled) return false;
        unlockedLevel = level.levelIndex;
        return PlayerStory.User.CoreData.Match3Level > level.levelIndex;
    }
}
