namespace Veyra.Match3;

public sealed partial class Match3AI
{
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
    public float MoveGoalDistanceScore(BoardController _boardController, AIMove _move)
    {
        var board = _boardController.BoardState;
        float x = _move.TileA.X, y = _move.TileA.Y;
        if (_move.Type == AIMove.MoveType.SwapTiles) (x, y) = ((x + _move.TileB.X) / 2, (y + _move.TileB.Y) / 2);
        HashSet<Int2> wanted = [.. _boardController.Goals.SelectMany(goal => goal.GetGoalPositions(board)).Select(info => info.position)];
        float sum = 0;
        int count = 0;
        // In sweep order, because the rounding of the sum depends on it.
        foreach (var position in board.AllPositions)
        {
            if (!wanted.Contains(position)) continue;
            sum += MathF.Sqrt((position.X - x) * (position.X - x) + (position.Y - y) * (position.Y - y));
            count++;
        }
        return sum / count;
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

    public static void CountBonusTiles(BoardController _boardController, out int _homing, out int _rockets, out int _bombs, out int _rainbows)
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
