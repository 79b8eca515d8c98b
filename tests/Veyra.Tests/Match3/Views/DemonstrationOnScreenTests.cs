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
            failures.AddRange(Log.Where(line => line.Kind is LogKind.Warning or LogKind.Error or LogKind.Exception).Select(line => $"{name}: {line.Message}"));
        }
        Assert.Empty(failures);
    }

    static bool IsWonOnScreen(Match3Level level)
    {
        Level.CreateLevelBoard(level, _seed: 5);
        Board.AISimulateStrategy = AIMoveSearchType.HueristicSearch;
        var screen = GameContent.Load<SceneObject>("match3/level-screen").Instantiate();
        screen.GetComponentInChildren<LevelScreen>()!.Show(Level);
        var end = Level.PlayLevel();
        StepUntil(() => end.IsCompleted, 10000, 1 / 60f);
        Frames(120);        // the last pieces are on their way
        bool isShownComplete = Board.GoalUI!.AllGoalsShownCompleted;
        Level.EndLevel();
        EngineObject.Destroy(screen);
        Frames(1);
        return end.Result && isShownComplete;
    }
}
