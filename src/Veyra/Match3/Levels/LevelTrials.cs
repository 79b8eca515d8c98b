namespace Veyra.Match3;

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
