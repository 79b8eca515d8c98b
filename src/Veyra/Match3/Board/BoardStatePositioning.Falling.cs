namespace Veyra.Match3;

public sealed partial class BoardStatePositioning
{
    /// <summary>
    /// The number of the current pass, over all fall steps. Handled tiles are stamped with it, which saves keeping a set.
    /// </summary>
    uint passCount;

    uint waitingPass;

    /// <summary>Moves every falling tile one step.</summary>
    /// <remarks>
    /// Sweeps the board from the bottom up until nothing moves any more. Each tile moves once. A tile blocked by another falling
    /// one tries again, but then only straight on.
    /// </remarks>
    public void UpdateFallingTiles()
    {
        UpdateFallingStates();
        if (!tiles.Any(SquareMarks.Falling)) return;
        waitingPass = ++passCount;
        passCount++;
        while (MoveFallingTiles()) { }
        UpdateFallingStates();
    }

    bool MoveFallingTiles()
    {
        bool moved = false;
        int place = 0;
        while (tiles.NextFromBelow(SquareMarks.Falling, ref place) is { } tile) moved |= MoveFallingTile(tile);
        return moved;
    }

    bool MoveFallingTile(Tile tile)
    {
        bool moved = false;
        bool isReady = !tile.Animating && !HasMoved(tile);
        // Even a tile that isn't ready draws a random number when it could fall to either side.
        if (!isReady && !IsOpenOnBothSides(tile)) return false;
        var target = GetTileFallPosition(tile, out var final, true, tile.WaitedInPass != waitingPass);
        if (!isReady) return false;
        if (target is { } next)
        {
            if (tiles[next] is null)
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
        tiles[from] = null;
        tile.Position = target;
        tiles[target] = tile;
        if (final is { } end && GetCellAtPosition(end) is { } claimed)
        {
            claimed.ExtendedFallTile = tile;
            tile.ExtendedFallCell = claimed;
        }
        tile.Fall(from, boardState);
        if ((cells.Hooks & PieceHooks.Fill) != 0 && GetCellAtPosition(target) is { } cell)
            cell.CellArchetype.OnFilled(cell, tile, boardState);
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
        if ((tile.Hooks & PieceHooks.Fall) != 0) tile.TileArchetype.OnFallEnd(tile, boardState);
        boardState.Animation.BoardView.RunAnimation(new TileAnimationEvent(AnimationType.TileLanded, tile)).Forget();
    }

    bool HasMoved(Tile tile) => tile.MovedInPass == passCount;

    /// <summary>Marks resting tiles that can fall. Most are enclosed by other resting tiles, and need no check.</summary>
    void UpdateFallingStates()
    {
        if (hasNonStandardGravity) UpdateFallingTilesState();
        else UpdateFallingTileStatesFast();
    }

    // While everything falls down, a single sweep from the bottom finds them all; in the bottom row nothing falls.
    void UpdateFallingTileStatesFast()
    {
        int place = 0;
        while (tiles.NextAboveOpen(ref place) is { } tile)
            if (MayStartToFall(tile)) tile.State = TileState.Falling;
    }

    void UpdateFallingTilesState()
    {
        if (cachedCells.Length == 0) ConstructCellCache();
        passCount++;
        bool marked;
        do
        {
            marked = false;
            for (int y = height - 1; y >= 0; y--)
            {
                for (int i = y; i < tiles.Items.Length; i += height)
                {
                    if (IsShutIn(i) || tiles.Items[i] is not { State: TileState.AtRest or TileState.Falling } tile) continue;
                    if (HasMoved(tile) || !MayStartToFall(tile)) continue;
                    tile.State = TileState.Falling;
                    tile.MovedInPass = passCount;
                    marked = true;
                }
            }
        }
        while (marked);
        passCount++;
    }

    bool IsOpenOnBothSides(Tile tile)
    {
        var targets = GetFallTargets(tile.Position);
        return IsOpen(targets.Left) && IsOpen(targets.Right);
    }

    bool IsShutIn(int square)
    {
        var targets = fallTargets[square];
        return !IsOpen(targets.Straight) && !IsOpen(targets.Left) && !IsOpen(targets.Right);
    }

    bool MayStartToFall(Tile tile) => tile.FallsByKind && !tile.Animating && !tile.Frozen && TileCanFall(tile);
}
