using System.Collections.Concurrent;
using Larkspur.GameFramework;
using Veyra.LiveEvents;
using Veyra.Match3;

namespace Bench;

static class LevelDifficulty
{
    /// <summary>The last columns show how many moves would give the casual player these percentages of wins.</summary>
    static readonly int[] shares = [95, 85, 70, 55, 32, 20];

    [Measurement("levels", "how often three simulated players win each level", "[GAMES] [LEVEL …]")]
    static void Run(string[] arguments)
    {
        int games = int.Parse(arguments.FirstOrDefault() ?? "200");
        var wanted = arguments.Skip(1).Select(number => $"level_{number}").ToHashSet();
        Stage.OpenContent();
        var levels = ContentCatalogue.FindLocationsAsync(LevelCheck.Label, typeof(Match3Level)).GetAwaiter().GetResult()
            .Select(location => ContentCatalogue.Load<Match3Level>(location.PrimaryKey))
            .Where(level => wanted.Count == 0 || wanted.Contains(level.Name))
            .OrderBy(level => level.Name.Length).ThenBy(level => level.Name, StringComparer.Ordinal)
            .ToList();
        Print(levels, games);
    }

    [Measurement("endless", "how often three simulated players win endless levels; by default the first hundred", "[GAMES] [NUMBER …]")]
    static void RunEndless(string[] arguments)
    {
        int games = int.Parse(arguments.FirstOrDefault() ?? "200");
        int[] numbers = arguments.Length > 1 ? [.. arguments.Skip(1).Select(int.Parse)] : [.. Enumerable.Range(1, 100)];
        using var stage = new Stage([]);
        stage.StartGame();
        var endless = Service.Get<EndlessModeService>();
        List<Match3Level> levels = [];
        foreach (int number in numbers)
        {
            var loading = endless.LoadEndlessLevel(number);
            stage.StepUntil(() => loading.IsCompleted);
            loading.Result.Name = $"{number} ({endless.GetEndlessLevelID(number)})";
            levels.Add(loading.Result);
        }
        Print(levels, games);
    }

    static void Print(List<Match3Level> levels, int games)
    {
        Console.WriteLine(
            $"level     difficulty moves thinker casual random  to spare  {string.Concat(shares.Select(share => $"{share,4}%"))}");
        // Handed out one by one, because hard levels are adjacent and take longer.
        var inTurn = Partitioner.Create(levels, EnumerablePartitionerOptions.NoBuffering).AsParallel().AsOrdered();
        foreach (string line in inTurn.WithMergeOptions(ParallelMergeOptions.NotBuffered).Select(level => Describe(level, games)))
            Console.WriteLine(line);
    }

    static string Describe(Match3Level level, int games)
    {
        // The players ignore the move limit, so games with extra moves also show which ones would have been won within it.
        var generous = level.Clone();
        generous.TurnCount = 2 * level.TurnCount;
        var casual = MovesToWin(generous, games, TrialPlayer.Casual);
        var won = casual.FindAll(moves => moves <= level.TurnCount);
        int[] wins = [MovesToWin(level, games, TrialPlayer.Thinker).Count, won.Count, MovesToWin(level, games, TrialPlayer.Random).Count];

        double toSpare = won.Count == 0 ? 0 : level.TurnCount - won.Average();
        string rates = string.Concat(wins.Select(count => $"{100.0 * count / games,6:0}%"));
        var needed = shares.Select(share => casual.ElementAtOrDefault((share * games + 99) / 100 - 1));
        string moves = string.Concat(needed.Select(count => $"{(count > 0 ? count : "-"),5}"));
        return $"{level.Name,-9} {level.Difficulty,-10} {level.TurnCount,5} {rates} {toSpare,9:0.0}  {moves}";
    }

    /// <summary>The moves that each won game took, fewest first.</summary>
    static List<int> MovesToWin(Match3Level level, int games, TrialPlayer player) =>
        [.. LevelTrials.Run(level, games, player: player).CompletedTurnSamples.Order()];
}
