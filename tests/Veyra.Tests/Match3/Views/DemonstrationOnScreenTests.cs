using Veyra.Match3;

namespace Veyra.Tests.Match3.Views;

/// <summary>The game plays a small level for each kind of piece by itself, with all its visuals.</summary>
public sealed class DemonstrationOnScreenTests : LevelOnScreen
{
    const string Folder = "levels/demonstrations/";

    [Fact]
    public void Every_demonstration_level_is_won_on_screen_with_all_goals_shown_complete()
    {
        StartGame(new Player { Level = 4 });
        var failures = new List<string>();
        foreach (string file in Directory.GetFiles(Path.Combine(GameContent.Folder, Folder), "*.json"))
        {
            string name = Path.GetFileNameWithoutExtension(file);
            Log.Clear();
            if (!IsWonOnScreen(GameContent.Load<Match3Level>(Folder + name)))
                failures.Add($"{name} isn't won, or its goals don't show it.");
            failures.AddRange(Log.Where(line => line.Kind is LogKind.Warning or LogKind.Error or LogKind.Exception)
                .Select(line => $"{name}: {line.Message}"));
        }
        Assert.Empty(failures);
    }

    static bool IsWonOnScreen(Match3Level level)
    {
        LevelStart.PlaysItself = true;
        var marker = new SceneObject("Level to show").AddComponent<Match3TestLevel>();
        (marker.TestLevel, marker.Seed) = (level, 5);
        StepUntil(() => FSM_Match3.IsIn("EndOfRound") || FSM_Match3.IsIn("OutOfMoves"), 10000, 1 / 60f);
        var goals = Board.GoalUI!;
        StepUntil(() => !FSM_Match3.IsIn("EndOfRound"), 10000, 1 / 60f);
        bool isWon = FSM_Match3.IsIn("Rewards") && goals.AllGoalsShownCompleted;
        EngineObject.Destroy(marker.Object);
        Await(FSM_Match3.GoHome());
        return isWon;
    }
}
