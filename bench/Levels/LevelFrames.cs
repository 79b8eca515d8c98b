using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Match3;
using Veyra.Server;
using Veyra.UI;

namespace Bench;

static class LevelFrames
{
    const int FramesToWarmUp = 600, FramesToMeasure = 3600, FramesToRest = 120;

    static Match3Service Match3 => Service.Get<Match3Service>();

    [Measurement("frames", "the frames of a level that plays itself, from the rules to the last draw call", "[LEVEL] [gl]")]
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

    [Measurement("win", "the screens around a level, and a win with all moves left, whose bonus takes longest to compute", "[LEVEL] [gl]")]
    static void Win(string[] arguments)
    {
        using var stage = new Stage(arguments);
        Chance.Seed(1);
        LevelStart.Level = int.TryParse(arguments.FirstOrDefault(), out int number) ? number : 30;
        ServerConnection.Embedded.Options = ServerConnection.Embedded.Options with { EverybodyIsDeveloper = true };
        stage.StartGame();
        stage.StepUntil(() => FSM_Match3.IsIn("PreGame"));
        stage.Report("the case file comes", FramesToRest);
        stage.Report("the case file rests", FramesToRest);
        Service.Get<UIPanelService>().GetPanel<PNL_PreGame>().UI_StartLevel();
        stage.Report("play begins", FramesToRest);
        foreach (var goal in Match3.BoardController!.Goals) goal.InstantlyCompleteGoal();
        var won = Match3.BoardController.Clone();
        double taken = 0;
        while (FSM_Match3.IsIn("PlayLevel")) taken = stage.Step();
        Console.WriteLine($"The frame that works out a fee of {Match3.RewardedCoins} takes {taken:F2} ms.");
        long start = ThreadTime.Now;
        won.RunEndOfRoundBonusSequence(Service.Get<Match3BoosterService>().BoosterTileLibrary, immediate: true).Forget();
        Console.WriteLine($"Once its code is compiled, working out the fee takes {(ThreadTime.Now - start) / 1e6:F2} ms.");
        stage.Report("the bonus", FramesToRest);
        Match3.SkipEOR();
        stage.Report("the fee comes", 2 * FramesToRest);
        stage.Report("the fee rests", FramesToRest);
    }

    // Keeps the level going for ever: moves never run out, and goals are never reached.
    static void KeepPlaying()
    {
        var controller = Match3.BoardController!;
        controller.Level.TurnCount = 0;
        if (controller.TurnsRemaining < 5) controller.AddTurns(10);
        foreach (var goal in controller.Goals)
            foreach (var target in goal.GetTargets()) target.CurrentCount = 0;
    }
}
