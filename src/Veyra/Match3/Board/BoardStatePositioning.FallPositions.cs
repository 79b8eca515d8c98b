namespace Veyra.Match3;

// Decides where a tile falls next. Chains of pass-through squares may lead anywhere, even in a circle, so a search along one stops
// after as many steps as the board has squares.
public sealed partial class BoardStatePositioning
{
    public bool TileCanFall(Tile tile) => FindFallTarget(tile, out _, false, true) != NoSquare;

    /// <summary>Where a tile falls next: straight on, otherwise diagonally; null when it stays.</summary>
    /// <remarks>Draws from the board's random stream when both sides are free, so the number of calls is part of the rules.</remarks>
    /// <param name="finalFallPos">Where it will land, if it falls through squares where no tile stays.</param>
    /// <param name="checkWorkingTiles">Squares of tiles that have moved in this pass count as occupied.</param>
    public Int2? GetTileFallPosition(Tile tile, out Int2? finalFallPos, bool checkWorkingTiles, bool allowFallLeftRight)
    {
        int target = FindFallTarget(tile, out finalFallPos, checkWorkingTiles, allowFallLeftRight);
        return target == NoSquare ? null : tiles.PlaceOf(target);
    }

    /// <summary>The same, as the index of a square.</summary>
    int FindFallTarget(Tile tile, out Int2? final, bool checkWorkingTiles, bool allowFallLeftRight)
    {
        final = null;
        var targets = GetFallTargets(tile.Position);
        if (IsOpen(targets.Straight) && CanFallStraight(tile, targets.Straight, out final, checkWorkingTiles)) return targets.Straight;
        if (!allowFallLeftRight) return NoSquare;
        bool leftFree = IsOpen(targets.Left) && CanFallAcross(tile, targets.Left, checkWorkingTiles);
        bool rightFree = IsOpen(targets.Right) && CanFallAcross(tile, targets.Right, checkWorkingTiles);
        if (leftFree && rightFree) return boardState.Random.Real() < 0.5f ? targets.Left : targets.Right;
        return leftFree ? targets.Left : rightFree ? targets.Right : NoSquare;
    }

    /// <summary>Whether a tile can still fall into a square in a straight line.</summary>
    public bool ColumnHasFallingTiles(Int2 startPosition)
    {
        var position = startPosition;
        for (int steps = width * height; steps >= 0; steps--)
        {
            int square = SquareOf(position);
            if (GetLowestCell(square) is not { } cell || !(cell.AllowTiles || cell.AllowFall)) return false;
            if (IsWallAtDirection(position, cell.Gravity)) return false;
            if (tiles.Items[square] is { } tile) return tile.CanFall;
            if (boardState.Spawning.ValidSpawnerAtPosition(position)) return true;
            // The next square has to lead here.
            var gravity = DirectionUtils.GetDirectionVector(cell.Gravity);
            position -= gravity;
            if (GetLowestCell(SquareOf(position)) is { } above && above.Gravity != cell.Gravity) return false;
        }
        return false;
    }

    /// <summary>Whether a tile that can fall stands within three squares upstream.</summary>
    /// <remarks>The search in each direction starts where the previous one stopped.</remarks>
    public bool PositionHasIncomingFallingTiles(Int2 destination)
    {
        Span<Int2> parsed = stackalloc Int2[12];
        int parsedCount = 0;
        var position = destination;
        foreach (var direction in DirectionUtils.Directions)
        {
            for (int step = 0; step < 3; step++)
            {
                var next = DirectionUtils.AddDirection(position, direction);
                if (GetCellAtPosition(next, true) is not { } cell) break;
                if (!parsed[..parsedCount].Contains(next))
                {
                    parsed[parsedCount++] = next;
                    if (DirectionUtils.AddDirection(next, cell.Gravity) != position || IsWallAtDirection(next, cell.Gravity)) break;
                    if (tiles[next] is { } tile)
                    {
                        if (tile.FallsByKind && !tile.Frozen) return true;
                        break;
                    }
                }
                position = next;
            }
        }
        return false;
    }

    /// <param name="final">Where the tile will land, if it falls through squares where no tile stays.</param>
    bool CanFallStraight(Tile tile, int target, out Int2? final, bool checkWorkingTiles)
    {
        final = null;
        if (!IsVacant(target, checkWorkingTiles) || IsClaimedByOther(target, tile)) return false;
        if (IsWallAtDirection(tile.Position, LowestGravityAt(tile.Position))) return false;
        if (cachedCells[target].AllowTiles) return true;
        final = FindLanding(target, checkWorkingTiles);
        return final is not null;
    }

    Int2? FindLanding(int first, bool checkWorkingTiles)
    {
        int square = first;
        for (int steps = width * height; steps > 0 && cachedCells[square].AllowFall; steps--)
        {
            square = SquareOf(cachedCells[square].FallPosition);
            if (square == first) return null;
            if (cachedCells[square].AllowTiles && IsVacant(square, checkWorkingTiles)) return tiles.PlaceOf(square);
        }
        return null;
    }

    Int2? GetFallDownLeftPosition(Int2 root) => FindDiagonal(root, 1);

    Int2? GetFallDownRightPosition(Int2 root) => FindDiagonal(root, -1);

    /// <summary>The diagonal square in the direction of gravity; null if it can't hold tiles.</summary>
    /// <param name="side">1 for left, -1 for right, as seen when tiles fall down. Both turn with gravity.</param>
    Int2? FindDiagonal(Int2 root, int side)
    {
        if (GetCellGravityAtPosition(root) is not { } gravity) return null;
        var straight = DirectionUtils.GetDirectionVector(gravity);
        var diagonal = root + straight + new Int2(-straight.Y, straight.X) * side;
        return GetCachedCellAtPosition(diagonal).AllowTiles ? diagonal : null;
    }

    // Diagonally only where no tile would fall in straight, and never round the corner of a wall.
    bool CanFallAcross(Tile tile, int target, bool checkWorkingTiles)
    {
        if (!IsVacant(target, checkWorkingTiles) || IsClaimedByOther(target, tile)) return false;
        Int2 position = tile.Position, side = tiles.PlaceOf(target);
        if (ColumnHasFallingTiles(side)) return false;
        bool belowOpen = CellIsVacantOrHasNonFixedTile(DirectionUtils.AddDirection(position, LowestGravityAt(position)), false);
        if (!belowOpen && !CellIsVacantOrHasNonFixedTile(side - DirectionUtils.GetDirectionVector(LowestGravityAt(side)), true))
            return false;
        Int2 beside = new(side.X, position.Y), under = new(position.X, side.Y);
        return !IsWallBetweenPositions(side, beside) && !IsWallBetweenPositions(side, under)
            && !IsWallBetweenPositions(position, under) && !IsWallBetweenPositions(position, beside);
    }

    /// <summary>Whether a square is empty, or its tile is falling.</summary>
    bool IsOpen(int square) => tiles.Has(square, SquareMarks.Open);

    /// <summary>Whether a tile may move onto a square.</summary>
    bool IsVacant(int square, bool checkWorkingTiles)
    {
        if (!IsOpen(square)) return false;
        ref readonly var cell = ref cachedCells[square];
        if (cell.AllowTiles) return !checkWorkingTiles || tiles.Items[square] is not { } tile || !HasMoved(tile);
        return cell.AllowFall && ChainHasRoom(square);
    }

    // Whether there is room for one more tile, besides those already falling through.
    bool ChainHasRoom(int square)
    {
        int arriving = 1;
        for (int steps = width * height; steps > 0; steps--)
        {
            square = SquareOf(cachedCells[square].FallPosition);
            ref readonly var cell = ref cachedCells[square];
            if (!IsOpen(square) || (!cell.AllowTiles && !cell.AllowFall)) return false;
            bool isEmpty = tiles.Items[square] is null;
            if (cell.IsPassThrough)
            {
                if (!isEmpty) arriving++;
            }
            else if (isEmpty) arriving--;
            if (arriving < 1) return true;
        }
        return false;
    }

    bool CellIsVacantOrHasNonFixedTile(Int2 position, bool allowNoCell)
    {
        if (!IsInsideBoard(position)) return false;
        if (allowNoCell && GetCellAtPosition(position, true, true) is null) return true;
        return IsVacant(SquareOf(position), false) || tiles[position] is { FallsByKind: true };
    }

    bool IsClaimedByOther(int square, Tile tile) => GetLowestCell(square) is { } cell && cell.IsClaimedByTile(tile);

    Direction LowestGravityAt(Int2 position) => GetLowestCell(SquareOf(position))?.Gravity ?? Direction.Down;
}
