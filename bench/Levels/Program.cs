using System.Diagnostics;
using Veyra.Match3;

// Lets the hint search play levels and tells how hard they are:
//   dotnet run -c Release --project bench/Levels -- [content folder] [games for each level] [part of a name]
string content = args.ElementAtOrDefault(0) ?? "content";
int games = int.Parse(args.ElementAtOrDefault(1) ?? "100");
string part = args.ElementAtOrDefault(2) ?? "";

TypeCatalogue.Load(typeof(Larkspur.Events.EventManager).Assembly, typeof(Match3Level).Assembly);
ContentCatalogue.Open(content);
var watch = Stopwatch.StartNew();
var levels = (await ContentCatalogue.FindLocationsAsync(LevelCheck.Label, typeof(Match3Level)))
    .Where(location => location.PrimaryKey.Contains(part))
    .Select(location => ContentCatalogue.Load<Match3Level>(location.PrimaryKey))
    .OrderBy(level => level.Name.Length).ThenBy(level => level.Name, StringComparer.Ordinal)
    .ToList();
Console.WriteLine($"{"level",-12} {"difficulty",-10} {"moves",5} {"won",6} {"moves left",10} {"shuffles",8} {"given up",8}");
foreach (var (level, profile) in levels.AsParallel().AsOrdered().Select(level => (level, LevelTrials.Run(level, games))))
{
    var won = profile.CompletedTurnSamples;
    double left = won.Count == 0 ? 0 : level.TurnCount - won.Average();
    Console.WriteLine(FormattableString.Invariant(
        $"{level.Name,-12} {level.Difficulty,-10} {level.TurnCount,5} {100.0 * won.Count / games,5:0}% {left,10:0.0} {profile.TotalShuffles / (double)games,8:0.0} {profile.DNFMaxTurnsCount + profile.DNFUncompletable,8}"));
}
Console.WriteLine($"{watch.Elapsed.TotalSeconds:0.0} seconds");
