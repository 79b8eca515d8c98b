using System.Collections.Concurrent;
using System.Diagnostics;
using Veyra.Match3;

// Lets the hint search play levels and tells how hard they are:
//   dotnet run -c Release --project bench/Levels -- [content folder] [games for each level] [part of a name]
// The last columns are the moves with which it would win so many of its games.
string content = args.ElementAtOrDefault(0) ?? "content";
int games = int.Parse(args.ElementAtOrDefault(1) ?? "100");
string part = args.ElementAtOrDefault(2) ?? "";
int[] shares = [95, 75, 45, 28];

TypeCatalogue.Load(typeof(Larkspur.Events.EventManager).Assembly, typeof(Match3Level).Assembly);
ContentCatalogue.Open(content);
var watch = Stopwatch.StartNew();
var levels = (await ContentCatalogue.FindLocationsAsync(LevelCheck.Label, typeof(Match3Level)))
    .Where(location => location.PrimaryKey.Contains(part))
    .Select(location => ContentCatalogue.Load<Match3Level>(location.PrimaryKey))
    .OrderBy(level => level.Name.Length).ThenBy(level => level.Name, StringComparer.Ordinal)
    .ToList();
Console.WriteLine($"{"level",-12} {"difficulty",-10} {"moves",5} {"won",6} {"moves left",10} {"shuffles",8} {"given up",8}  {string.Concat(shares.Select(share => $"{share,4}%"))}");
// One after the other, because hard levels stand together and take longer.
var inTurn = Partitioner.Create(levels, EnumerablePartitionerOptions.NoBuffering);
foreach (string line in inTurn.AsParallel().AsOrdered().WithMergeOptions(ParallelMergeOptions.NotBuffered).Select(Describe)) Console.WriteLine(line);
Console.WriteLine($"{watch.Elapsed.TotalSeconds:0.0} seconds");

string Describe(Match3Level level)
{
    var profile = LevelTrials.Run(level, games);
    var won = profile.CompletedTurnSamples;
    double left = won.Count == 0 ? 0 : level.TurnCount - won.Average();
    return FormattableString.Invariant(
        $"{level.Name,-12} {level.Difficulty,-10} {level.TurnCount,5} {100.0 * won.Count / games,5:0}% {left,10:0.0} {profile.TotalShuffles / (double)games,8:0.0} {profile.DNFMaxTurnsCount + profile.DNFUncompletable,8}  {string.Concat(MovesFor(level))}");
}

// Games with more moves than the level gives tell how many it would take.
IEnumerable<string> MovesFor(Match3Level level)
{
    var generous = level.Clone();
    generous.TurnCount = 100;
    var turns = LevelTrials.Run(generous, games).CompletedTurnSamples;
    turns.Sort();
    return shares.Select(share => turns.ElementAtOrDefault((share * games + 99) / 100 - 1) is > 0 and var needed ? $"{needed,5}" : $"{"-",5}");
}
