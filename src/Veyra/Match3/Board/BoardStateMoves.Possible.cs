namespace Veyra.Match3;

public sealed partial class BoardStateMoves
{
    /// <summary>Tiles that make a move only by matching.</summary>
    readonly List<Tile> workingTiles = [];

    /// <summary>Whether the player has a move left. Moves that need no trial are looked for first.</summary>
    public bool IsMovePossible()
    {
        workingTiles.Clear();
        boardState.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        foreach (var tile in boardState.Tiles.Items)
        {
            if (tile is null || !IsInPlay(tile.Position, min, max)) continue;
            if (tile.TileArchetype.CanTap(tile)) return true;
            switch (tile.TileArchetype.SwapType)
            {
                case TileSwapType.SwapAlways when HasFreeSwap(tile, min, max): return true;
                case TileSwapType.SwapMatch when tile is { CanSwap: true, CanMatch: true }: workingTiles.Add(tile); break;
            }
        }
        foreach (var tile in workingTiles)
            foreach (var step in DirectionUtils.DirectionVectors)
                if (MakesMatch(tile, tile.Position + step, min, max)) return true;
        return false;
    }

    bool HasFreeSwap(Tile tile, Int2 min, Int2 max)
    {
        foreach (var step in DirectionUtils.DirectionVectors)
        {
            var target = tile.Position + step;
            if (!CanReach(tile, target, min, max)) continue;
            var other = boardState.Tiles[target];
            if (other is not null && (other.TileArchetype.SwapType == TileSwapType.Fixed || !other.CanSwap)) continue;
            if (tile.TileArchetype.CanSwap(boardState, tile, other)) return true;
        }
        return false;
    }

    // Tries the swap on the grid and takes it back.
    bool MakesMatch(Tile tile, Int2 target, Int2 min, Int2 max)
    {
        if (!CanReach(tile, target, min, max)) return false;
        var other = boardState.Tiles[target];
        if (other is not (null or { CanSwap: true, CanMatch: true, TileArchetype.SwapType: TileSwapType.SwapMatch })) return false;
        if (!tile.TileArchetype.CanSwap(boardState, tile, other)) return false;
        var start = tile.Position;
        if (!SwapTiles(SwapOf(tile, other, target), false)) return false;
        bool made = boardState.Matches.MatchAnalyzer.HasMatches(boardState.Tiles,
            new(Math.Clamp(Math.Min(start.X, target.X) - 2, min.X, max.X), Math.Clamp(Math.Min(start.Y, target.Y) - 2, min.Y, max.Y)),
            new(Math.Clamp(Math.Max(start.X, target.X) + 2, min.X, max.X), Math.Clamp(Math.Max(start.Y, target.Y) + 2, min.Y, max.Y)));
        TakeBack(tile, other, start);
        return made;
    }

    /// <summary>Undoes a trial. A kind may refuse the way back, but the board has to come out as it was.</summary>
    internal void TakeBack(Tile _tile, Tile? _other, Int2 _start)
    {
        if (!SwapTiles(SwapOf(_tile, _other, _start), false)) Exchange(_tile, _other, _start);
    }

    bool CanReach(Tile tile, Int2 target, Int2 min, Int2 max) => IsInPlay(target, min, max)
        && boardState.Positioning.CellCanAcceptTile(target)
        && !boardState.Positioning.IsWallBetweenPositions(tile.Position, target);

    bool IsInPlay(Int2 position, Int2 min, Int2 max) =>
        boardState.Positioning.IsInsideBoard(position) && MatchAnalyzer.IsInsideBounds(position, min, max);

    static TileSwap SwapOf(Tile tile, Tile? other, Int2 target) => other is null ? new(tile, target) : new(tile, other);
}
