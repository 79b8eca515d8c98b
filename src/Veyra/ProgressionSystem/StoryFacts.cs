using Backend.Server;
using Newtonsoft.Json;
using Veyra.Core;
using Veyra.Match3;
using Veyra.Server;
using Veyra.StoryScenes;
using static Veyra.Server.Narrative;

namespace Veyra.Progression;

/// <summary>
/// What tasks cost and what the story pays, written to a file for the server, which reads neither scenes nor levels. It charges and pays
/// only what is listed there.
/// </summary>
public static class StoryFacts
{
    internal const string ProgressionAddress = "stories/progression";

    /// <summary>The chapter for scenes that belong to no task: so far off that only developers are paid for them.</summary>
    const int NoChapter = 999;

    public static string FilePath => Path.Combine(ContentCatalogue.LocalFolder, ServerContent.StoryFile);

    public static void Write() => File.WriteAllText(FilePath, Compose());

    /// <summary>The file as it should be: one entry per line, so that a diff shows exactly what has changed.</summary>
    internal static string Compose()
    {
        var progression = ContentCatalogue.Load<ProgressionSystem>(ProgressionAddress);
        Section tasks = new("tasks"), chapters = new("chapters"), verdicts = new("verdicts"), keys = new("rewardKeys"),
            levels = new("levels");
        Dictionary<string, (string Story, int Chapter)> chapterOfScene = [];

        foreach (var branch in NarrativeModeValues)
            foreach (var (chapter, selection) in progression.tasks!.TaskSystemOverviewNode!.GetAllChapterSelectionNodes(branch))
            {
                string story = branch.ToString();
                var paid = progression.ChaptersOf(branch).ElementAtOrDefault(chapter);
                chapters.Add($"{story}_{chapter}", new { story, chapter, pays = Sum(paid?.chapterRewards.All) });
                var listed = selection.chapterGraph!.ChapterMasterNode!.GetAllTaskNodesForChapter();
                var alternatives = listed.Where(task => task.showAsOrSplit).Chunk(2).Select(pair => pair.MinBy(task => task.CurrencyCost));
                foreach (var (place, task) in listed.Index())
                {
                    var pays = Sum(paid?.taskProgressionContainers.ElementAtOrDefault(place)?.TaskRewards.All);
                    bool isAlternative = alternatives.Contains(task);
                    tasks.Add(task.TaskId, new { story, chapter, place, cost = task.CurrencyCost, isAlternative, pays });
                    chapterOfScene[task.dialogueSceneAddress] = (story, chapter);
                }
            }

        var items = ServerConnection.Read(ServerContent.ListItemIds);
        foreach (var play in Screenplay.LoadAll())
        {
            var (story, chapter) = chapterOfScene.GetValueOrDefault(play.Address, (nameof(NarrativeMode.MarenNarrative), NoChapter));
            var nodes = ContentCatalogue.Load<NarrativeGraph>(play.Address).Nodes;
            if (BestFee(nodes.OfType<CourtCaseFlowNode>()) is { Count: > 0 } fee)
                verdicts.Add(play.Name, new { story, chapter, pays = fee });
            foreach (var grant in nodes.OfType<GrantRewardsNode>())
            {
                // Styles that everybody has aren't items: there is nothing to give but their cards.
                var claims = grant.ListClaims().Where(reward => reward.Type != RewardType.CharacterStyle || items.Contains(reward.Id));
                keys.Add(grant.ClaimKey, new { story, chapter, pays = Sum(claims) });
            }
        }

        foreach (var (number, difficulty) in LevelDifficulties())
            levels.Add($"{number}", new { difficulty, pays = Sum(progression.ListLevelRewards(number, includeUnlocks: false)) });

        return "// Made by \"Play --write-story-facts\" from the scenes, the rooms, the levels and stories/progression.json. "
            + $"Don't edit it.\n{{\n{string.Join(",\n", tasks, chapters, verdicts, keys, levels)}\n}}\n";
    }

    internal static IEnumerable<(int Number, Match3Level.Match3LevelDifficulty Difficulty)> LevelDifficulties()
    {
        for (int number = 1; ContentCatalogue.Has<Match3Level>($"level_{number}"); number++)
            yield return (number, ContentCatalogue.Load<Match3Level>($"level_{number}").Difficulty);
    }

    static Dictionary<string, int> Sum(IEnumerable<Reward>? rewards) =>
        (rewards ?? []).Combined().ToDictionary(reward => reward.Id, reward => reward.Amount);

    static Dictionary<string, int> BestFee(IEnumerable<CourtCaseFlowNode> steps) => steps
        .SelectMany(step => step.rewardsForAcedCase.Concat(step.rewardsForWonCase).Concat(step.rewardsForLostCase))
        .GroupBy(fee => fee.currencyCode)
        .ToDictionary(fees => fees.Key, fees => fees.Max(fee => fee.currencyAmount));

    sealed class Section(string name)
    {
        readonly List<string> lines = [];

        public void Add(string key, object fact)
        {
            string json = JsonConvert.SerializeObject(fact).Replace(",\"pays\":{}", "").Replace(",\"isAlternative\":false", "");
            lines.Add($"    \"{key}\": {json}");
        }

        public override string ToString() => $"  \"{name}\": {{\n{string.Join(",\n", lines)}\n  }}";
    }
}

/// <summary>Finds rewards that don't fit the tasks and levels that they are for, and story facts that are out of date.</summary>
sealed class ProgressionCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        var progression = ContentCatalogue.Load<ProgressionSystem>(StoryFacts.ProgressionAddress);
        var season = progression.tasks!.TaskSystemOverviewNode!.GetAllChapterSelectionNodes(NarrativeMode.MarenNarrative);
        foreach (var (number, chapter) in season)
        {
            int tasks = chapter.chapterGraph!.ChapterMasterNode!.GetAllTaskNodesForChapter().Count;
            int listed = progression.chapterProgressionContainers.ElementAtOrDefault(number)?.taskProgressionContainers.Length ?? 0;
            if (listed != tasks)
                yield return ContentCheck.FaultOf(progression, $"Chapter {number} has {tasks} tasks, and rewards for {listed}.");
        }
        var levels = StoryFacts.LevelDifficulties().ToList();
        var settings = ContentCatalogue.Load<VeyraServerSettings>("settings/server-settings");
        if (settings.MaxMatch3Level != levels.Count)
            yield return ContentCheck.FaultOf(settings,
                $"There are {levels.Count} levels: write \"maxMatch3Level\": {levels.Count}, or nobody gets to play the others.");
        var files = ContentCatalogue.FindLocationsAsync(LevelCheck.Label, typeof(Match3Level)).GetAwaiter().GetResult();
        foreach (string file in files.Select(found => found.PrimaryKey).Except(levels.Select(level => $"levels/level_{level.Number}")))
            yield return new($"Nobody gets to play this: after level_{levels.Count} comes level_{levels.Count + 1}.", file + ".json");
        foreach (var (level, difficulty) in levels)
            if (difficulty != Match3Level.Match3LevelDifficulty.normal && !progression.ListLevelRewards(level, includeUnlocks: true).Any())
                yield return ContentCheck.FaultOf(progression,
                    $"Level {level} is hard, and pays nothing for it. Add it to the levels here.");
        if (File.ReadAllText(StoryFacts.FilePath).ReplaceLineEndings("\n") != StoryFacts.Compose())
            yield return new("This is out of date: run the game with --write-story-facts.", ServerContent.StoryFile);
    }
}
