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

/// <summary>Lets the hint search play whole levels, to find out how hard they are.</summary>
public static class LevelTrials
{
    /// <summary>Moves after which a game without an end is given up.</summary>
    const int MostMoves = 300;

    /// <summary>Ticks that a board gets to come to rest after a move.</summary>
    const int TicksToRest = 1000;

    /// <summary>Plays a level with one seed after the other. The same seeds give the same games.</summary>
    /// <param name="_untilWon">Stops at the first game won.</param>
    public static Match3LevelDifficultyProfile Run(Match3Level _level, int _games, uint _firstSeed = 1, bool _untilWon = false,
        AIMoveSearchType _player = AIMoveSearchType.BestForGoal)
    {
        var profile = new Match3LevelDifficultyProfile { LevelLayoutHash = _level.LayoutHash };
        for (int game = 0; game < _games && !(_untilWon && profile.CompletedTurnSamples.Count > 0); game++)
        {
            Chance.Seed((int)_firstSeed + game);
            profile.RunGames++;
            Play(new BoardController(_level, new HiddenBoardView(), _firstSeed + (uint)game), _player, profile);
        }
        return profile;
    }

    static void Play(BoardController controller, AIMoveSearchType player, Match3LevelDifficultyProfile profile)
    {
        var search = new Match3AI(controller);
        controller.BoardState.TileDestroyed += _ => profile.TotalTilesDestroyed++;
        for (int move = 0; controller.GameState == Match3GameState.InProgress; move++)
        {
            if (move >= MostMoves)
            {
                profile.DNFMaxTurnsCount++;
                return;
            }
            if (search.FindPossibleMove(controller, player) is { } found)
            {
                Match3AI.PerformAIMove(controller, found, TicksToRest);
                if (!controller.BoardState.AtRest) throw new InvalidOperationException($"{controller.Level.Name} doesn't come to rest after the move {found} of seed {controller.Seed}.");
                continue;
            }
            profile.TotalShuffles++;
            if (controller.BoardState.Moves.ShuffleUntilPossibleMove()) continue;
            profile.DNFUncompletable++;
            return;
        }
        if (controller.GameState == Match3GameState.GameWon) profile.CompletedTurnSamples.Add(controller.TurnsMade);
    }
}
