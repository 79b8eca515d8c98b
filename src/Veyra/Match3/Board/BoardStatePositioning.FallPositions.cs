namespace Veyra.Match3;

// Where one tile falls next. Chains of squares that tiles only pass through may lead anywhere, even in a circle; whoever
// follows one gives up after as many steps as the board has squares.
public sealed partial class BoardStatePositioning
{
    public bool TileCanFall(Tile _tile) => GetTileFallPosition(_tile, out _, false, true) is not null;

    /// <summary>Where a tile moves next: straight on, else to one of the squares beside that; null when it stays.</summary>
    /// <remarks>Draws from the board's stream when both sides are free, so the number of calls is part of the rules.</remarks>
    /// <param name="_finalFallPos">Where it will land, if it passes through squares on which no tile stays.</param>
    /// <param name="_checkWorkingTiles">Squares of tiles that have moved in this pass count as taken.</param>
    public Int2? GetTileFallPosition(Tile _tile, out Int2? _finalFallPos, bool _checkWorkingTiles, bool _allowFallLeftRight)
    {
        var position = _tile.Position;
        var gravity = LowestGravityAt(position);
        if (GetFallDownPosition(position, out _finalFallPos, _checkWorkingTiles) is { } down
            && CellIsVacant(down, _checkWorkingTiles)
            && !IsWallAtDirection(position, gravity)
            && !IsClaimedByOther(down, _tile))
            return down;

        _finalFallPos = null;
        if (!_allowFallLeftRight) return null;
        var targets = GetFallTargets(position);
        var left = PositionOf(targets.Left);
        var right = PositionOf(targets.Right);
        bool leftFree = left is { } l && CanFallAcross(_tile, l, gravity, _checkWorkingTiles);
        bool rightFree = right is { } r && CanFallAcross(_tile, r, gravity, _checkWorkingTiles);
        if (leftFree && rightFree) return boardState.Random.Real() < 0.5f ? left : right;
        return leftFree ? left : rightFree ? right : null;
    }

    /// <summary>Whether something can still fall into a square from against its gravity.</summary>
    public bool ColumnHasFallingTiles(Int2 _startPosition)
    {
        var position = _startPosition;
        Int2? previous = null;
        for (int steps = width * height; steps >= 0; steps--)
        {
            if (GetCellAtPosition(position) is not { } cell || !(cell.CellArchetype.AllowTiles || cell.CellArchetype.AllowFall))
                return false;
            var gravity = DirectionUtils.GetDirectionVector(cell.Gravity);
            if (previous is { } next && position + gravity != next) return false;
            if (IsWallAtDirection(position, cell.Gravity)) return false;
            if (boardState.Tiles[position] is { } tile) return tile.CanFall;
            if (boardState.Spawning.ValidSpawnerAtPosition(position)) return true;
            previous = position;
            position -= gravity;
        }
        return false;
    }

    /// <summary>Whether a tile that can fall stands within three squares upstream.</summary>
    /// <remarks>The walk goes on for each direction from where that before it stopped.</remarks>
    public bool PositionHasIncomingFallingTiles(Int2 _position)
    {
        Span<Int2> parsed = stackalloc Int2[12];
        int parsedCount = 0;
        var position = _position;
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
                    if (boardState.Tiles[next] is { } tile)
                    {
                        if (tile.TileArchetype.CanFall && !tile.Frozen) return true;
                        break;
                    }
                }
                position = next;
            }
        }
        return false;
    }

    /// <summary>The first step straight on, and the end of the way if it leads through squares on which no tile stays.</summary>
    Int2? GetFallDownPosition(Int2 position, out Int2? final, bool checkWorkingTiles)
    {
        final = null;
        var from = GetCachedCellAtPosition(position);
        if (!from.AllowTiles && !from.AllowFall) return null;
        var first = from.FallPosition;
        var cell = GetCachedCellAtPosition(first);
        if (cell.AllowTiles) return first;
        for (int steps = width * height; steps > 0 && cell.AllowFall; steps--)
        {
            var next = cell.FallPosition;
            if (next == first || !IsInsideBoard(next)) return null;
            cell = GetCachedCellAtPosition(next);
            if (!cell.AllowTiles || !CellIsVacant(next, checkWorkingTiles)) continue;
            final = next;
            return first;
        }
        return null;
    }

    Int2? GetFallDownLeftPosition(Int2 root) => FindDiagonal(root, 1);

    Int2? GetFallDownRightPosition(Int2 root) => FindDiagonal(root, -1);

    /// <summary>The square beside the one straight on; null where no tiles stand there.</summary>
    /// <param name="side">1 for what is the left while tiles fall down, -1 for the right. Both turn with gravity.</param>
    Int2? FindDiagonal(Int2 root, int side)
    {
        if (GetCellGravityAtPosition(root) is not { } gravity) return null;
        var straight = DirectionUtils.GetDirectionVector(gravity);
        var diagonal = root + straight + new Int2(-straight.Y, straight.X) * side;
        return GetCachedCellAtPosition(diagonal).AllowTiles ? diagonal : null;
    }

    // Across only where no tile would come straight down, and around no corner of a wall.
    bool CanFallAcross(Tile tile, Int2 side, Direction gravity, bool checkWorkingTiles)
    {
        if (!CellIsVacant(side, checkWorkingTiles) || IsClaimedByOther(side, tile)) return false;
        var position = tile.Position;
        bool belowOpen = CellIsVacantOrHasNonFixedTile(DirectionUtils.AddDirection(position, gravity), false);
        if (!belowOpen && !CellIsVacantOrHasNonFixedTile(side - DirectionUtils.GetDirectionVector(LowestGravityAt(side)), true))
            return false;
        if (ColumnHasFallingTiles(side)) return false;
        Int2 beside = new(side.X, position.Y), under = new(position.X, side.Y);
        return !IsWallBetweenPositions(side, beside) && !IsWallBetweenPositions(side, under)
            && !IsWallBetweenPositions(position, under) && !IsWallBetweenPositions(position, beside);
    }

    bool CellIsVacant(Int2 position, bool checkWorkingTiles)
    {
        var cell = GetCachedCellAtPosition(position);
        if (!cell.AllowTiles && !cell.AllowFall) return false;
        var tile = boardState.Tiles[position];
        if (tile is not null && tile.State != TileState.Falling) return false;
        if (cell.AllowTiles) return tile is null || !checkWorkingTiles || !HasMoved(tile);
        return ChainHasRoom(cell);
    }

    // Room for one tile more than those already falling through.
    bool ChainHasRoom(CachedCellData cell)
    {
        int arriving = 1;
        for (int steps = width * height; steps > 0; steps--)
        {
            var position = cell.FallPosition;
            cell = GetCachedCellAtPosition(position);
            if (!cell.AllowTiles && !cell.AllowFall) return false;
            var tile = boardState.Tiles[position];
            if (tile is not null && tile.State != TileState.Falling) return false;
            if (cell.IsPassThrough)
            {
                if (tile is not null) arriving++;
            }
            else if (tile is null) arriving--;
            if (arriving < 1) return true;
        }
        return false;
    }

    bool CellIsVacantOrHasNonFixedTile(Int2 position, bool allowNoCell)
    {
        if (!IsInsideBoard(position)) return false;
        if (allowNoCell && GetCellAtPosition(position, true, true) is null) return true;
        return CellIsVacant(position, false) || boardState.Tiles[position] is { TileArchetype.CanFall: true };
    }

    bool IsClaimedByOther(Int2 position, Tile tile) => GetCellAtPosition(position) is { } cell && cell.IsClaimedByTile(tile);

    Direction LowestGravityAt(Int2 position) => GetCellAtPosition(position)?.Gravity ?? Direction.Down;
}
