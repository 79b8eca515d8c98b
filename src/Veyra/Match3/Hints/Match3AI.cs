namespace Veyra.Match3;

/// <summary>
/// Lists the moves of a board and chooses one. It works on a copy of the board in play and on copies of that, so it may run on
/// another thread; one search at a time.
/// </summary>
public sealed class Match3AI
{
    /// <summary>The board that is searched. Whoever asks puts a fresh copy here first.</summary>
    public BoardController BoardController;

    readonly List<AIMove> foundMoves = [];
    readonly bool recordBoardLayouts;
    readonly AIHeuristicScores heuristicScores;

    /// <summary>Goes on from search to search.</summary>
    RandomStream Random;

    public Match3AI(BoardController _boardController, bool _recordBoardLayouts = false, AIHeuristicScores? _heuristicScores = null)
    {
        BoardController = _boardController;
        recordBoardLayouts = _recordBoardLayouts;
        heuristicScores = _heuristicScores ?? new();
        Random = new(_boardController.Seed + 1);
    }

    /// <summary>The moves of the last listing, in the order found. A swap that two gems can make may stand there from each side.</summary>
    public IReadOnlyList<AIMove> FoundMoves => foundMoves;

    public AIMove? GetPossibleMove(AIMoveSearchType _searchType) => FindPossibleMove(BoardController, _searchType);

    /// <summary>Lists every move of a board. Swaps that need a match are tried on it and taken back.</summary>
    public void FindAllPossibleMoves(BoardController _boardController)
    {
        foundMoves.Clear();
        _boardController.BoardState.Moves.FindAllMoves(foundMoves);
    }

    /// <summary>The best move by the given measure; null when there is none.</summary>
    public AIMove? FindPossibleMove(BoardController _boardController, AIMoveSearchType _searchType)
    {
        if (!Enum.IsDefined(_searchType)) throw new InvalidOperationException($"Invalid AI search type: {_searchType}");
        FindAllPossibleMoves(_boardController);
        if (foundMoves.Count == 0) return null;
        if (_searchType == AIMoveSearchType.Random) return foundMoves[Random.Index(foundMoves.Count)];

        // Searching two moves deep lists moves again, so the ranking works on a list of its own.
        AIMove[] moves = [.. foundMoves];
        float[] scores = new float[moves.Length];
        for (int i = 0; i < moves.Length; i++)
        {
            int twin = FindTwin(moves, i);
            scores[i] = twin < 0 ? Score(_boardController, moves[i], _searchType) : scores[twin];
        }
        bool byNearness = _searchType is AIMoveSearchType.BestForGoal or AIMoveSearchType.BestForGoal2SearchDepth;
        var wanted = byNearness ? FindWantedSquares(_boardController) : [];
        float[] distances = Array.ConvertAll(moves, move => byNearness ? MeanDistance(move, wanted) : 0);
        float[] chances = Array.ConvertAll(moves, _ => _searchType == AIMoveSearchType.HueristicSearch ? 0 : Random.Real());
        int best = 0;
        for (int i = 1; i < moves.Length; i++)
        {
            // Every distance is no number when there is nothing to be near to; CompareTo calls those equal.
            int order = scores[best].CompareTo(scores[i]);
            if (order == 0) order = distances[i].CompareTo(distances[best]);
            if (order == 0) order = chances[i].CompareTo(chances[best]);
            if (order < 0) best = i;
        }
        return moves[best];
    }

    /// <summary>The same swap from its other side, earlier in the list; -1 when there is none.</summary>
    /// <remarks>Whichever of two gems is moved, the same comes of it. Of two bombs, the one that is moved decides.</remarks>
    static int FindTwin(IList<AIMove> moves, int index)
    {
        if (moves[index].MatchColour is null) return -1;
        int first = moves.IndexOf(moves[index]);
        return first < index ? first : -1;
    }

    /// <summary>Plays a move and lets the board settle for a while.</summary>
    /// <param name="_tickLimit">Ticks after the one that belongs to the move.</param>
    public static void PerformAIMove(BoardController _boardController, AIMove? _move, int _tickLimit)
    {
        if (_move is not { } move) return;
        var board = _boardController.BoardState;
        if (board.Tiles[move.TileA] is { } tile)
        {
            if (move.Type == AIMove.MoveType.TapTile) _boardController.TapTile(tile);
            else if (SwapOf(board, tile, move) is var swap && swap.IsValid(board)) _boardController.SwapTiles(swap);
        }
        for (int i = 0; i < _tickLimit && !board.AtRest; i++) _boardController.UpdateBoard();
    }

    static TileSwap SwapOf(BoardState board, Tile tile, AIMove move) =>
        board.Tiles[move.TileB] is { } other ? new(tile, other) : new(tile, move.TileB);

    /// <summary>Ticks that a judged move gets to unfold.</summary>
    const int TicksToJudge = 10;

    /// <summary>By how much the move brings the goals forward.</summary>
    public int MoveGoalDesirability(BoardController _boardController, AIMove _move) =>
        _boardController.GoalDistance - AfterMove(_boardController, _move).GoalDistance;

    /// <summary>By how much the move and the best one after it bring the goals forward.</summary>
    public int MoveGoalDesirabilitySearchDepth2(BoardController _boardController, AIMove _move)
    {
        var after = AfterMove(_boardController, _move);
        int distance = after.GoalDistance, bestGain = 0;
        FindAllPossibleMoves(after);
        for (int i = 0; i < foundMoves.Count; i++)
            if (FindTwin(foundMoves, i) < 0) bestGain = Math.Max(bestGain, distance - AfterMove(after, foundMoves[i]).GoalDistance);
        return _boardController.GoalDistance - distance + bestGain;
    }

    /// <summary>The mean distance between the move and the squares that goals want hit; not a number when there are none.</summary>
    public float MoveGoalDistanceScore(BoardController _boardController, AIMove _move) =>
        MeanDistance(_move, FindWantedSquares(_boardController));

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
    public int MatchedOrDestroyedTiles(BoardController _boardController, AIMove _move)
    {
        AfterMove(_boardController, _move, out int count);
        return count;
    }

    /// <summary>The tiles of the largest match that a swap makes at once.</summary>
    public int MatchSize(BoardController _boardController, AIMove _move)
    {
        if (_move.Type == AIMove.MoveType.TapTile) return 0;
        var board = _boardController.BoardState.Clone();
        if (board.Tiles[_move.TileA] is not { } tile) return 0;
        var swap = SwapOf(board, tile, _move);
        if (!board.Moves.SwapTiles(swap, false)) return 0;
        board.Moves.OnAttemptSwap(swap);
        board.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        int largest = 0;
        foreach (var match in board.Matches.MatchAnalyzer.FindMatches(board.Tiles, false, min, max, null, out _))
            largest = Math.Max(largest, match.Tiles.Length);
        return largest;
    }

    /// <summary>Weighs the bombs that the move creates, its progress towards the goals and the tiles it clears.</summary>
    public float MoveDesirabilityHeuristic(BoardController _boardController, AIMove _move)
    {
        CountBonusTiles(_boardController, out int homingBefore, out int rocketsBefore, out int bombsBefore, out int rainbowsBefore);
        var copy = AfterMove(_boardController, _move, out int tiles);
        CountBonusTiles(copy, out int homing, out int rockets, out int bombs, out int rainbows);
        return 40 * Math.Max(0, rainbows - rainbowsBefore) + 30 * Math.Max(0, bombs - bombsBefore)
            + 20 * Math.Max(0, rockets - rocketsBefore) + 5 * Math.Max(0, homing - homingBefore)
            + 5 * (_boardController.GoalDistance - copy.GoalDistance) + tiles;
    }

    public static void CountBonusTiles(BoardController _boardController, out int _homing,
        out int _rockets, out int _bombs, out int _rainbows)
    {
        _homing = _rockets = _bombs = _rainbows = 0;
        foreach (var tile in _boardController.BoardState.Tiles.Items)
        {
            switch ((tile as Bomb_Tile)?.BombType)
            {
                case BombType.Homing: _homing++; break;
                case BombType.HorizontalRow or BombType.VerticalRow: _rockets++; break;
                case BombType.Large: _bombs++; break;
                case BombType.Rainbow: _rainbows++; break;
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

/// <summary>Weights that a search is given and keeps. The heuristic has fixed ones of its own.</summary>
public sealed class AIHeuristicScores
{
    public float GoalScore = 10;
    public float DestroyedTilesScore = 1;
    public float CreatedHomingScore = 5;
    public float CreatedRocketsScore = 15;
    public float CreatedBombsScore = 20;
    public float CreatedRainbowsScore = 40;
}
