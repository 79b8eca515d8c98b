namespace Veyra.Match3;

/// <summary>
/// Lists the moves of a board and chooses one. It works on copies of the board in play, so it may run on another thread. Only one
/// search may run at a time.
/// </summary>
public sealed class Match3AI
{
    /// <summary>The board to search. Set it to a fresh copy before each search.</summary>
    public BoardController BoardController;

    readonly List<AIMove> foundMoves = [];
    readonly bool recordBoardLayouts;
    readonly AIHeuristicScores heuristicScores;

    /// <summary>Not reset between searches.</summary>
    RandomStream Random;

    public Match3AI(BoardController boardController, bool recordBoardLayouts = false, AIHeuristicScores? heuristicScores = null)
    {
        BoardController = boardController;
        this.recordBoardLayouts = recordBoardLayouts;
        this.heuristicScores = heuristicScores ?? new();
        Random = new(boardController.Seed + 1);
    }

    /// <summary>The moves last listed, in the order found. A swap that two gems can make may be listed from each side.</summary>
    public IReadOnlyList<AIMove> FoundMoves => foundMoves;

    public AIMove? GetPossibleMove(AIMoveSearchType searchType) => FindPossibleMove(BoardController, searchType);

    /// <summary>Lists every move of a board. Swaps that need a match are tried out on it and undone.</summary>
    public void FindAllPossibleMoves(BoardController boardController)
    {
        foundMoves.Clear();
        boardController.BoardState.Moves.FindAllMoves(foundMoves);
    }

    /// <summary>The best move by the given measure; null when there is none.</summary>
    public AIMove? FindPossibleMove(BoardController boardController, AIMoveSearchType searchType)
    {
        if (!Enum.IsDefined(searchType)) throw new InvalidOperationException($"Invalid AI search type: {searchType}");
        FindAllPossibleMoves(boardController);
        if (foundMoves.Count == 0) return null;
        if (searchType == AIMoveSearchType.Random) return foundMoves[Random.Index(foundMoves.Count)];

        // Searching two moves deep lists moves again, so the ranking works on a list of its own.
        AIMove[] moves = [.. foundMoves];
        float[] scores = new float[moves.Length];
        for (int i = 0; i < moves.Length; i++)
        {
            int twin = FindTwin(moves, i);
            scores[i] = twin < 0 ? Score(boardController, moves[i], searchType) : scores[twin];
        }
        bool byNearness = searchType is AIMoveSearchType.BestForGoal or AIMoveSearchType.BestForGoal2SearchDepth;
        var wanted = byNearness ? FindWantedSquares(boardController) : [];
        float[] distances = Array.ConvertAll(moves, move => byNearness ? MeanDistance(move, wanted) : 0);
        float[] chances = Array.ConvertAll(moves, _ => searchType == AIMoveSearchType.HueristicSearch ? 0 : Random.Real());
        int best = 0;
        for (int i = 1; i < moves.Length; i++)
        {
            // If there is nothing to be near to, all distances are NaN, which CompareTo treats as equal.
            int order = scores[best].CompareTo(scores[i]);
            if (order == 0) order = distances[i].CompareTo(distances[best]);
            if (order == 0) order = chances[i].CompareTo(chances[best]);
            if (order < 0) best = i;
        }
        return moves[best];
    }

    /// <summary>The same swap from its other side, earlier in the list; -1 when there is none.</summary>
    /// <remarks>It makes no difference which of two gems is moved. With two bombs, it does.</remarks>
    static int FindTwin(IList<AIMove> moves, int index)
    {
        if (moves[index].MatchColour is null) return -1;
        int first = moves.IndexOf(moves[index]);
        return first < index ? first : -1;
    }

    /// <summary>Plays a move and lets the board settle for a while.</summary>
    /// <param name="tickLimit">The maximum number of ticks after the move's own.</param>
    public static void PerformAIMove(BoardController boardController, AIMove? chosen, int tickLimit)
    {
        if (chosen is not { } move) return;
        var board = boardController.BoardState;
        if (board.Tiles[move.TileA] is { } tile)
        {
            if (move.Type == AIMove.MoveType.TapTile) boardController.TapTile(tile);
            else if (SwapOf(board, tile, move) is var swap && swap.IsValid(board)) boardController.SwapTiles(swap);
        }
        for (int i = 0; i < tickLimit && !board.AtRest; i++) boardController.UpdateBoard();
    }

    static TileSwap SwapOf(BoardState board, Tile tile, AIMove move) =>
        board.Tiles[move.TileB] is { } other ? new(tile, other) : new(tile, move.TileB);

    /// <summary>How many ticks a move gets before it is judged.</summary>
    const int TicksToJudge = 10;

    /// <summary>How much progress the move makes towards the goals.</summary>
    public int MoveGoalDesirability(BoardController boardController, AIMove move) =>
        boardController.GoalDistance - AfterMove(boardController, move).GoalDistance;

    /// <summary>How much progress the move and the best one after it make towards the goals.</summary>
    public int MoveGoalDesirabilitySearchDepth2(BoardController boardController, AIMove move)
    {
        var after = AfterMove(boardController, move);
        int distance = after.GoalDistance, bestGain = 0;
        FindAllPossibleMoves(after);
        for (int i = 0; i < foundMoves.Count; i++)
            if (FindTwin(foundMoves, i) < 0) bestGain = Math.Max(bestGain, distance - AfterMove(after, foundMoves[i]).GoalDistance);
        return boardController.GoalDistance - distance + bestGain;
    }

    /// <summary>The mean distance between the move and the squares that goals want hit; NaN when there are none.</summary>
    public float MoveGoalDistanceScore(BoardController boardController, AIMove move) =>
        MeanDistance(move, FindWantedSquares(boardController));

    /// <summary>The squares that goals want hit, in sweep order, because the rounding of sums depends on it.</summary>
    static List<Int2> FindWantedSquares(BoardController boardController)
    {
        var board = boardController.BoardState;
        HashSet<Int2> wanted = [.. boardController.Goals.SelectMany(goal => goal.GetGoalPositions(board)).Select(info => info.position)];
        return [.. board.AllPositions.Where(wanted.Contains)];
    }

    static float MeanDistance(AIMove move, List<Int2> wanted)
    {
        float x = move.TileA.X, y = move.TileA.Y;
        if (move.Type == AIMove.MoveType.SwapTiles) (x, y) = ((x + move.TileB.X) / 2, (y + move.TileB.Y) / 2);
        float sum = 0;
        foreach (var position in wanted) sum += MathF.Sqrt((position.X - x) * (position.X - x) + (position.Y - y) * (position.Y - y));
        return sum / wanted.Count;
    }

    /// <summary>Tiles matched plus tiles that left the board: a matched tile counts for both.</summary>
    public int MatchedOrDestroyedTiles(BoardController boardController, AIMove move)
    {
        AfterMove(boardController, move, out int count);
        return count;
    }

    /// <summary>The size of the largest match that a swap makes immediately.</summary>
    public int MatchSize(BoardController boardController, AIMove move)
    {
        if (move.Type == AIMove.MoveType.TapTile) return 0;
        var board = boardController.BoardState.Clone();
        if (board.Tiles[move.TileA] is not { } tile) return 0;
        var swap = SwapOf(board, tile, move);
        if (!board.Moves.SwapTiles(swap, false)) return 0;
        board.Moves.OnAttemptSwap(swap);
        board.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        int largest = 0;
        foreach (var match in board.Matches.MatchAnalyzer.FindMatches(board.Tiles, false, min, max, null, out _))
            largest = Math.Max(largest, match.Tiles.Length);
        return largest;
    }

    /// <summary>Scores a move by the bombs it creates, its progress towards the goals and the tiles it clears.</summary>
    public float MoveDesirabilityHeuristic(BoardController boardController, AIMove move)
    {
        CountBonusTiles(boardController, out int homingBefore, out int rocketsBefore, out int bombsBefore, out int rainbowsBefore);
        var copy = AfterMove(boardController, move, out int tiles);
        CountBonusTiles(copy, out int homing, out int rockets, out int bombs, out int rainbows);
        return 40 * Math.Max(0, rainbows - rainbowsBefore) + 30 * Math.Max(0, bombs - bombsBefore)
            + 20 * Math.Max(0, rockets - rocketsBefore) + 5 * Math.Max(0, homing - homingBefore)
            + 5 * (boardController.GoalDistance - copy.GoalDistance) + tiles;
    }

    public static void CountBonusTiles(BoardController boardController, out int homing, out int rockets, out int bombs, out int rainbows)
    {
        homing = rockets = bombs = rainbows = 0;
        foreach (var tile in boardController.BoardState.Tiles.Items)
        {
            switch ((tile as Bomb_Tile)?.BombType)
            {
                case BombType.Homing: homing++; break;
                case BombType.HorizontalRow or BombType.VerticalRow: rockets++; break;
                case BombType.Large: bombs++; break;
                case BombType.Rainbow: rainbows++; break;
            }
        }
    }

    float Score(BoardController boardController, AIMove move, AIMoveSearchType searchType) => searchType switch
    {
        AIMoveSearchType.BestForGoal => MoveGoalDesirability(boardController, move),
        AIMoveSearchType.BestForGoal2SearchDepth => MoveGoalDesirabilitySearchDepth2(boardController, move),
        AIMoveSearchType.MostTilesDestroyedOrMatched => MatchedOrDestroyedTiles(boardController, move),
        AIMoveSearchType.HueristicSearch => MoveDesirabilityHeuristic(boardController, move),
        _ => MatchSize(boardController, move),
    };

    static BoardController AfterMove(BoardController boardController, AIMove move) => AfterMove(boardController, move, out _);

    static BoardController AfterMove(BoardController boardController, AIMove move, out int matchedOrDestroyed)
    {
        var copy = boardController.Clone();
        int count = 0;
        copy.BoardState.Matches.TileMatched += (_, _) => count++;
        copy.BoardState.TileDestroyed += _ => count++;
        PerformAIMove(copy, move, TicksToJudge);
        matchedOrDestroyed = count;
        return copy;
    }
}

/// <summary>Weights that a search is given but doesn't use. The heuristic has fixed ones of its own.</summary>
public sealed class AIHeuristicScores
{
    public float GoalScore = 10;
    public float DestroyedTilesScore = 1;
    public float CreatedHomingScore = 5;
    public float CreatedRocketsScore = 15;
    public float CreatedBombsScore = 20;
    public float CreatedRainbowsScore = 40;
}
