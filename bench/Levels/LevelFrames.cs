using Larkspur.GameFramework;
using Veyra.Match3;

namespace Bench;

static class LevelFrames
{
    const int FramesToWarmUp = 600, FramesToMeasure = 3600, FramesToRest = 120;

    static Match3Service Match3 => Service.Get<Match3Service>();

    [Measurement("frames", "the frames of a level that plays itself, from the rules to the last call that draws", "[LEVEL] [gl]")]
    static void Run(string[] arguments)
    {
        using var stage = new Stage(arguments);
        Chance.Seed(1);        // each run plays the same moves
        (LevelStart.Level, LevelStart.PlaysItself) = (int.TryParse(arguments.FirstOrDefault(), out int number) ? number : 3, true);
        stage.StartGame();
        stage.StepUntil(() => Match3.BoardController != null);
        stage.Report("warming up", FramesToWarmUp, KeepPlaying);
        long memory = GC.GetTotalMemory(true);
        stage.Report("in play", FramesToMeasure, KeepPlaying);
        Console.WriteLine($"Memory grew by {(GC.GetTotalMemory(true) - memory) / 1024} kB.");

        Match3.BoardUI!.AISimulateStrategy = null;
        int rested = 0;
        stage.StepUntil(() => (rested = Match3.BoardController!.BoardState.AtRest ? rested + 1 : 0) >= FramesToRest);
        stage.Report("at rest", FramesToRest);
    }

    // The level never ends: no turn is used up, and nothing counts.
    static void KeepPlaying()
    {
        var controller = Match3.BoardController!;
        controller.Level.TurnCount = 0;
        if (controller.TurnsRemaining < 5) controller.AddTurns(10);
        foreach (var goal in controller.Goals)
            foreach (var target in goal.GetTargets()) target.CurrentCount = 0;
    }
}
