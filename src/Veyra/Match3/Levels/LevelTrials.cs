namespace Veyra.Match3;

/// <summary>Plays whole levels without showing them, to measure their difficulty.</summary>
public static class LevelTrials
{
    /// <summary>How many moves until a game is abandoned.</summary>
    const int MostMoves = 300;

    /// <summary>How many ticks a board may take to come to rest after a move.</summary>
    const int TicksToRest = 1000;

    /// <summary>Plays a level with consecutive seeds. The same seeds give the same games.</summary>
    /// <param name="untilWon">Whether to stop after the first win.</param>
    public static Match3LevelDifficultyProfile Run(Match3Level level, int games, uint firstSeed = 1, bool untilWon = false,
        TrialPlayer player = TrialPlayer.Thinker)
    {
        var profile = new Match3LevelDifficultyProfile { LevelLayoutHash = level.LayoutHash };
        for (int game = 0; game < games && !(untilWon && profile.CompletedTurnSamples.Count > 0); game++)
        {
            Chance.Seed((int)firstSeed + game);
            profile.RunGames++;
            Play(new BoardController(level, new HiddenBoardView(), firstSeed + (uint)game), player, profile);
        }
        return profile;
    }

    static void Play(BoardController controller, TrialPlayer player, Match3LevelDifficultyProfile profile)
    {
        var search = new Match3AI(controller);
        var whim = new Random((int)controller.Seed);
        controller.BoardState.TileDestroyed += _ => profile.TotalTilesDestroyed++;
        for (int move = 0; controller.GameState == Match3GameState.InProgress; move++)
        {
            if (move >= MostMoves)
            {
                profile.DNFMaxTurnsCount++;
                return;
            }
            if (ChooseMove(controller, search, player, whim) is { } found)
            {
                Match3AI.PerformAIMove(controller, found, TicksToRest);
                if (controller.BoardState.AtRest) continue;
                throw new InvalidOperationException(
                    $"{controller.Level.Name} doesn't come to rest after the move {found} of seed {controller.Seed}.");
            }
            profile.TotalShuffles++;
            if (controller.BoardState.Moves.ShuffleUntilPossibleMove()) continue;
            profile.DNFUncompletable++;
            return;
        }
        if (controller.GameState == Match3GameState.GameWon) profile.CompletedTurnSamples.Add(controller.TurnsMade);
    }

    static AIMove? ChooseMove(BoardController controller, Match3AI search, TrialPlayer player, Random whim)
    {
        bool thinks = player == TrialPlayer.Thinker || (player == TrialPlayer.Casual && whim.Next(2) == 0);
        if (!thinks) return search.FindPossibleMove(controller, AIMoveSearchType.Random);

        // A plain clone would use the same random numbers as the board, and so reveal what will spawn.
        var imagined = controller.Clone();
        imagined.BoardState.Random = new((uint)whim.Next(1, int.MaxValue));
        imagined.BoardState.SpawnerRandom = new((uint)whim.Next(1, int.MaxValue));
        return search.FindPossibleMove(imagined, AIMoveSearchType.BestForGoal);
    }
}

/// <summary>Who plays a trial. None of them knows what will spawn.</summary>
public enum TrialPlayer
{
    /// <summary>Makes the move that looks best for the goals.</summary>
    Thinker,

    /// <summary>Makes the thinker's move half of the time, and a random one otherwise.</summary>
    Casual,

    Random,
}
