namespace Veyra.Match3;

/// <summary>
/// Lists the moves of a board and chooses one. It works on a copy of the board in play and on copies of that, so it may run on
/// another thread; one search at a time.
/// </summary>
public sealed partial class Match3AI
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
        float[] distances = Array.ConvertAll(moves, move => byNearness ? MoveGoalDistanceScore(_boardController, move) : 0);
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
}
