using Veyra.Match3;

namespace Bench;

/// <summary>Both boards play random legal moves on 9 x 9 squares with five colours, cascades included, tick by tick, on one core.</summary>
static class BoardSpeed
{
    const int Runs = 9;

    [Measurement("board", "the rules, compared with a minimal board that knows only lines and falling", "[profile play|list|copy]")]
    static void Run(string[] arguments)
    {
        // For a profiler: only one kind of work, long enough to be sampled.
        if (arguments is ["profile", var what])
        {
            var profiled = new PlainGame(7);
            if (what == "play") profiled.Play(400_000);
            if (what == "list") profiled.ListMoves(2_000_000);
            if (what == "copy") profiled.CopyBoard(800_000);
            return;
        }

        var lean = new LeanTickBoard(7);
        double leanMove = Measure.Median(Runs, 300_000, lean.Play);

        var game = new PlainGame(7);
        double move = Measure.Median(Runs, 20_000, game.Play);
        double ticks = (double)game.Ticks / game.Moves;

        double scan = Measure.Median(Runs, 5_000, game.ListMoves);
        double rest = Measure.Median(Runs, 50_000, game.Rest);
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        game.Rest(1000);
        allocated = (GC.GetAllocatedBytesForCurrentThread() - allocated) / 1000;
        double copy = Measure.Median(Runs, 5_000, game.CopyBoard);
        double controllerCopy = Measure.Median(Runs, 5_000, game.CopyController);

        Console.WriteLine($"lean board     {1e9 / leanMove,12:N0} moves/s");
        Console.WriteLine($"rules          {1e9 / move,12:N0} moves/s   1/{move / leanMove:F0} of the lean board");
        Console.WriteLine($"tick           {move / ticks,12:N0} ns, {ticks:F1} of them a move");
        Console.WriteLine($"resting tick   {rest / 1000,12:F2} us, {allocated} bytes allocated");
        Console.WriteLine($"legal moves    {scan / 1000,12:F2} us a scan");
        Console.WriteLine($"board copy     {copy / 1000,12:F2} us; {controllerCopy / 1000:F2} us with its controller");
        foreach (var type in Enum.GetValues<AIMoveSearchType>())
        {
            double search = Measure.Median(Runs, 5, count => game.FindBestMove(type, count));
            Console.WriteLine($"best move      {search / 1e6,12:F3} ms by {type}");
        }
    }
}
