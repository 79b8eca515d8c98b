using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;

namespace Veyra.Tests.Match3.Views;

/// <summary>The game plays a small level of each kind of piece by itself, with everything that is seen of it.</summary>
public sealed class DemonstrationOnScreenTests : LevelOnScreen
{
    const string Folder = "levels/demonstrations/";

    [Fact]
    public void Every_piece_plays_on_screen_and_all_that_is_collected_arrives()
    {
        StartGame();
        VeyraServerSettings.UpdateSettings(GameContent.Load<VeyraServerSettings>("settings/server-settings"));
        var failures = new List<string>();
        foreach (string file in Directory.GetFiles(Path.Combine(GameContent.Folder, Folder), "*.json"))
        {
            string name = Path.GetFileNameWithoutExtension(file);
            Log.Clear();
            if (!IsWonOnScreen(GameContent.Load<Match3Level>(Folder + name))) failures.Add($"{name} isn't won, or its goals don't show it.");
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
        StepUntil(() => GameFSM.FSM.IsInState("Match3") && (FSM_Match3.FSM.IsInState("Rewards") || FSM_Match3.FSM.IsInState("OutOfMoves")),
            10000, 1 / 60f);
        Frames(120);        // the last pieces are on their way
        bool isWon = FSM_Match3.FSM.IsInState("Rewards") && Board.GoalUI!.AllGoalsShownCompleted;
        EngineObject.Destroy(marker.Object);
        FSM_Match3.Leave();
        Frames(1);
        return isWon;
    }
}
