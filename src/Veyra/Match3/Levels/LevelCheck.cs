using System.Collections.Concurrent;

namespace Veyra.Match3;

/// <summary>Finds levels whose goals don't fit their pieces, that don't start, or that can't be won.</summary>
public sealed class LevelCheck : IContentCheck
{
    /// <summary>Marks the levels of the game.</summary>
    public const string Label = "Match3 Level";

    /// <summary>Marks small levels that demonstrate a piece or a rule.</summary>
    internal const string DemonstrationLabel = "Match3 Demonstration";

    /// <summary>Enough games for the thinking player to win even the hardest level once.</summary>
    const int Tries = 30;

    public IEnumerable<ContentException> Check()
    {
        var faults = new ConcurrentBag<ContentException>();
        var levels = ContentCatalogue.FindLocationsAsync([Label, DemonstrationLabel], typeof(Match3Level)).GetAwaiter().GetResult();
        Parallel.ForEach(levels, location =>
        {
            Match3Level level;
            try { level = ContentCatalogue.Load<Match3Level>(location.PrimaryKey); }
            catch (ContentException) { return; }        // load errors are reported separately
            foreach (string fault in FaultsOf(level)) faults.Add(ContentCheck.FaultOf(level, fault));
            ContentCatalogue.Release(level);
        });
        return faults;
    }

    static IEnumerable<string> FaultsOf(Match3Level level)
    {
        if (level.Cells.Length == 0) return ["The level has no square: draw its \"board\"."];
        if (level.AvailableColourTiles.Count(colour => colour.AmountAvailable > 0) < 2)
            return ["Gems of one colour match without an end: add another to \"colours\"."];
        return new[]
        {
            level.GoalValidationGetLongErrorString(),
            level.ParameterValidationGetLongErrorString(),
            level.SpawnerValidationGetLongErrorString(),
            FaultInPlay(level),
        }.OfType<string>();
    }

    static string? FaultInPlay(Match3Level level)
    {
        try
        {
            bool wasWon = LevelTrials.Run(level, Tries, untilWon: true).CompletedTurnSamples.Count > 0;
            return wasWon ? null : $"The hint search lost {Tries} games in a row: give the level more moves, or ask for less.";
        }
        catch (Exception error) { return $"The level can't be played: {error.Message}"; }
    }
}
