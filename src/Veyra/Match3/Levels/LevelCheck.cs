using System.Collections.Concurrent;

namespace Veyra.Match3;

/// <summary>Finds levels whose goals don't fit their pieces, that don't start, or that can't be won.</summary>
public sealed class LevelCheck : IContentCheck
{
    /// <summary>Marks the levels of the game.</summary>
    public const string Label = "Match3 Level";

    /// <summary>Marks small levels that show a piece or a rule at work.</summary>
    internal const string DemonstrationLabel = "Match3 Demonstration";

    /// <summary>The hint search wins even the hardest levels once in so many games.</summary>
    const int Tries = 30;

    public IEnumerable<ContentException> Check()
    {
        var faults = new ConcurrentBag<ContentException>();
        var levels = ContentCatalogue.FindLocationsAsync([Label, DemonstrationLabel], typeof(Match3Level)).GetAwaiter().GetResult();
        Parallel.ForEach(levels, location =>
        {
            var level = ContentCatalogue.Load<Match3Level>(location.PrimaryKey);
            foreach (string fault in FaultsOf(level)) faults.Add(new ContentException(fault, location.PrimaryKey));
            ContentCatalogue.Release(level);
        });
        return faults;
    }

    static IEnumerable<string> FaultsOf(Match3Level level)
    {
        string?[] reports = [level.GoalValidationGetLongErrorString(), level.ParameterValidationGetLongErrorString(), level.SpawnerValidationGetLongErrorString()];
        foreach (string? report in reports)
            if (report is not null) yield return report;
        string? failure = null;
        try
        {
            if (LevelTrials.Run(level, Tries, _untilWon: true).CompletedTurnSamples.Count == 0) failure = $"The hint search lost {Tries} games in a row: give the level more moves, or ask for less.";
        }
        catch (Exception error) { failure = $"The level can't be played: {error.Message}"; }
        if (failure is not null) yield return failure;
    }
}
