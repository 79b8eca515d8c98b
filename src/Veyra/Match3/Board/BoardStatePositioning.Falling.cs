namespace Veyra.Match3;

public sealed partial class BoardStatePositioning
{
    /// <summary>
    /// Numbers the passes of all fall steps. A tile that was handled in a pass is stamped with its number, so no set has to be
    /// kept.
    /// </summary>
    uint passCount;

    uint waitingPass;

    /// <summary>One step of every falling tile.</summary>
    /// <remarks>
    /// The board is swept from the bottom up until nothing moves any more. A tile moves once. One that found its way taken by
    /// another falling tile tries again, but then only straight on.
    /// </remarks>
    public void UpdateFallingTiles()
    {
        UpdateFallingStates();
        if (!AnyFalling()) return;
        waitingPass = ++passCount;
        passCount++;
        while (MoveFallingTiles()) { }
        UpdateFallingStates();
    }

    bool AnyFalling()
    {
        foreach (var tile in boardState.Tiles.Items)
            if (tile is { State: TileState.Falling }) return true;
        return false;
    }

    bool MoveFallingTiles()
    {
        bool moved = false;
        var tiles = boardState.Tiles.Items;
        for (int y = height - 1; y >= 0; y--)
            for (int i = y; i < tiles.Length; i += height)
                if (tiles[i] is { State: TileState.Falling } tile) moved |= MoveFallingTile(tile);
        return moved;
    }

    bool MoveFallingTile(Tile tile)
    {
        bool moved = false;
        var target = GetTileFallPosition(tile, out var final, true, tile.WaitedInPass != waitingPass);
        if (tile.Animating || HasMoved(tile)) return false;
        if (target is { } next)
        {
            if (boardState.Tiles[next] is null)
            {
                MoveTile(tile, next, final);
                moved = true;
            }
            else if (tile.WaitedInPass != waitingPass)
            {
                tile.WaitedInPass = waitingPass;
                moved = true;
            }
            if (TileCanFall(tile)) return moved;
        }
        Land(tile);
        return moved;
    }

    void MoveTile(Tile tile, Int2 target, Int2? final)
    {
        var from = tile.Position;
        tile.Position = target;
        boardState.Tiles[from] = null;
        boardState.Tiles[target] = tile;
        if (final is { } end && GetCellAtPosition(end) is { } claimed)
        {
            claimed.ExtendedFallTile = tile;
            tile.ExtendedFallCell = claimed;
        }
        tile.Fall(from, boardState);
        if (GetCellAtPosition(target) is { } cell) cell.CellArchetype.OnFilled(cell, tile, boardState);
        tile.MovedInPass = passCount;
    }

    void Land(Tile tile)
    {
        tile.State = TileState.AtRest;
        if (tile.ExtendedFallCell is { } claimed)
        {
            claimed.ExtendedFallTile = null;
            tile.ExtendedFallCell = null;
        }
        tile.TileArchetype.OnFallEnd(tile, boardState);
        boardState.Animation.BoardView.RunAnimation(new TileAnimationEvent(AnimationType.TileLanded, tile)).Forget();
    }

    bool HasMoved(Tile tile) => tile.MovedInPass == passCount;

    /// <summary>Marks resting tiles that can fall.</summary>
    /// <remarks>
    /// Most tiles are shut in by others that rest. So the squares into which something could move are marked first, and only
    /// tiles beside those are asked.
    /// </remarks>
    void UpdateFallingStates()
    {
        if (cachedCells.Length == 0) ConstructCellCache();
        var tiles = boardState.Tiles.Items;
        Span<bool> isOpen = stackalloc bool[tiles.Length + 1];
        for (int i = 0; i < tiles.Length; i++) isOpen[i] = tiles[i] is null or { State: TileState.Falling };
        isOpen[tiles.Length] = false;
        if (hasNonStandardGravity) UpdateFallingTilesState(tiles, isOpen);
        else UpdateFallingTileStatesFast(tiles, isOpen);
    }

    // While everything falls down, a single sweep from the bottom finds them all; in the bottom row nothing falls.
    void UpdateFallingTileStatesFast(Tile?[] tiles, Span<bool> isOpen)
    {
        for (int y = height - 2; y >= 0; y--)
        {
            for (int i = y; i < tiles.Length; i += height)
            {
                if (IsShutIn(i, isOpen) || tiles[i] is not { State: TileState.AtRest } tile || !MayStartToFall(tile)) continue;
                tile.State = TileState.Falling;
                isOpen[i] = true;
            }
        }
    }

    void UpdateFallingTilesState(Tile?[] tiles, Span<bool> isOpen)
    {
        passCount++;
        bool marked;
        do
        {
            marked = false;
            for (int y = height - 1; y >= 0; y--)
            {
                for (int i = y; i < tiles.Length; i += height)
                {
                    if (IsShutIn(i, isOpen) || tiles[i] is not { State: TileState.AtRest or TileState.Falling } tile) continue;
                    if (HasMoved(tile) || !MayStartToFall(tile)) continue;
                    tile.State = TileState.Falling;
                    tile.MovedInPass = passCount;
                    isOpen[i] = true;
                    marked = true;
                }
            }
        }
        while (marked);
        passCount++;
    }

    bool IsShutIn(int square, Span<bool> isOpen)
    {
        ref readonly var targets = ref fallTargets[square];
        return !(isOpen[targets.Straight] | isOpen[targets.Left] | isOpen[targets.Right]);
    }

    bool MayStartToFall(Tile tile) => tile.TileArchetype.CanFall && !tile.Animating && !tile.Frozen && TileCanFall(tile);
}
