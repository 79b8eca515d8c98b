namespace Veyra.Match3;

public sealed partial class BoardStateMoves
{
    /// <summary>Tiles that make a move only by matching.</summary>
    readonly List<Tile> workingTiles = [];

    ColourLines? colourLines;

    /// <summary>Whether the player has a move left. Moves that need no trial are looked for first.</summary>
    /// <remarks>A trial counts as the last swap, like a move.</remarks>
    public bool IsMovePossible()
    {
        workingTiles.Clear();
        boardState.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        foreach (var tile in boardState.Tiles.Items)
        {
            if (tile is null || !IsInPlay(tile.Position, min, max)) continue;
            if (tile.TileArchetype.CanTap(tile)) return true;
            if (tile is not { CanSwap: true }) continue;
            if (tile.TileArchetype.SwapType == TileSwapType.SwapAlways)
            {
                foreach (var step in DirectionUtils.DirectionVectors)
                    if (CanSwapFreely(tile, tile.Position + step, min, max)) return true;
            }
            else if (tile is { CanMatch: true, TileArchetype.SwapType: TileSwapType.SwapMatch }) workingTiles.Add(tile);
        }
        foreach (var tile in workingTiles)
            foreach (var step in DirectionUtils.DirectionVectors)
                if (CanSwapToMatch(tile, tile.Position + step, min, max) && TrialMakesMatch(tile, tile.Position + step, min, max)) return true;
        return false;
    }

    /// <summary>Adds every move of the board, in the order of its tiles: taps, then swaps in each direction.</summary>
    internal void FindAllMoves(List<AIMove> _moves)
    {
        boardState.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        colourLines ??= new(boardState.Tiles.Width, boardState.Tiles.Height);
        // Lines that a section left behind make no move elsewhere.
        colourLines.Read(boardState.Tiles, min, new(Math.Min(max.X, boardState.Tiles.Width - 1), Math.Min(max.Y, boardState.Tiles.Height - 1)));
        bool anyBefore = colourLines.FindLines();
        if (!anyBefore) colourLines.FindExchanges();
        foreach (var tile in boardState.Tiles.Items)
        {
            if (tile is null || !IsInPlay(tile.Position, min, max)) continue;
            if (tile.TileArchetype.CanTap(tile)) _moves.Add(new(AIMove.MoveType.TapTile, tile.Position));
            if (!tile.CanSwap) continue;
            var type = tile.TileArchetype.SwapType;
            if (type == TileSwapType.Fixed) continue;
            if (type == TileSwapType.SwapMatch && (!tile.CanMatch || (!anyBefore && !colourLines.AnyExchange(tile.Position) && tile.TileArchetype is not IColourChooser))) continue;
            foreach (var direction in DirectionUtils.Directions)
            {
                var target = DirectionUtils.AddDirection(tile.Position, direction);
                if (type == TileSwapType.SwapAlways)
                {
                    if (CanSwapFreely(tile, target, min, max)) _moves.Add(new(AIMove.MoveType.SwapTiles, tile.Position, target));
                }
                else if (FindMatchColour(tile, target, direction, min, max, anyBefore) is { } colour)
                    _moves.Add(new(AIMove.MoveType.SwapTiles, tile.Position, target, colour));
            }
        }
    }

    /// <summary>Undoes a trial. A kind may refuse the way back, but the board has to come out as it was.</summary>
    internal void TakeBack(Tile _tile, Tile? _other, Int2 _start)
    {
        if (!SwapTiles(SwapOf(_tile, _other, _start), false)) Exchange(_tile, _other, _start);
    }

    /// <summary>The colour of the first match in play after a swap; null when it makes none or can't be made.</summary>
    TileColour? FindMatchColour(Tile tile, Int2 target, Direction direction, Int2 min, Int2 max, bool anyBefore)
    {
        // Most swaps make no line. Where just one of the two tiles gets into one, its colour is the answer.
        bool tileMatches = false, otherMatches = false;
        if (!anyBefore)
        {
            colourLines!.GetExchange(tile.Position, direction, out tileMatches, out otherMatches);
            if (!tileMatches && !otherMatches && tile.TileArchetype is not IColourChooser) return null;
        }
        if (!CanSwapToMatch(tile, target, min, max)) return null;
        var other = boardState.Tiles[target];
        if (tileMatches != otherMatches) return ((IMatchableTile)(tileMatches ? tile : other!)).Colour;

        var lastSwap = LastSwap;
        var start = tile.Position;
        var swap = SwapOf(tile, other, target);
        if (!SwapTiles(swap, false)) return null;
        var matches = boardState.Matches.MatchAnalyzer.FindMatches(boardState.Tiles, false, min, max, swap, out _);
        var colour = matches.Count > 0 ? matches[0].MatchColour : ChosenMatch(tile)?.MatchColour;
        TakeBack(tile, other, start);
        LastSwap = lastSwap;
        return colour;
    }

    // Makes the swap on the grid, looks around both squares and takes it back.
    bool TrialMakesMatch(Tile tile, Int2 target, Int2 min, Int2 max)
    {
        var start = tile.Position;
        var other = boardState.Tiles[target];
        if (!SwapTiles(SwapOf(tile, other, target), false)) return false;
        bool made = boardState.Matches.MatchAnalyzer.HasMatches(boardState.Tiles,
            new(Math.Clamp(Math.Min(start.X, target.X) - 2, min.X, max.X), Math.Clamp(Math.Min(start.Y, target.Y) - 2, min.Y, max.Y)),
            new(Math.Clamp(Math.Max(start.X, target.X) + 2, min.X, max.X), Math.Clamp(Math.Max(start.Y, target.Y) + 2, min.Y, max.Y)));
        made = made || ChosenMatch(tile) is not null;
        TakeBack(tile, other, start);
        return made;
    }

    /// <summary>The match for which a gem without a colour would choose one where it stands.</summary>
    TileMatch? ChosenMatch(Tile tile) => (tile.TileArchetype as IColourChooser)?.FindBestMatch(tile, boardState);

    /// <summary>For a tile whose swaps stand without a match.</summary>
    bool CanSwapFreely(Tile tile, Int2 target, Int2 min, Int2 max) =>
        CanReach(tile, target, min, max) && TileSwap.IsValid(boardState, tile, boardState.Tiles[target], target);

    /// <summary>For a tile whose swaps need a match; whether there is one is another question.</summary>
    bool CanSwapToMatch(Tile tile, Int2 target, Int2 min, Int2 max) => CanSwapFreely(tile, target, min, max)
        && boardState.Tiles[target] is null or { TileArchetype.SwapType: TileSwapType.SwapMatch };

    bool CanReach(Tile tile, Int2 target, Int2 min, Int2 max) => IsInPlay(target, min, max)
        && boardState.Positioning.CellCanAcceptTile(target)
        && !boardState.Positioning.IsWallBetweenPositions(tile.Position, target);

    bool IsInPlay(Int2 position, Int2 min, Int2 max) =>
        boardState.Positioning.IsInsideBoard(position) && MatchAnalyzer.IsInsideBounds(position, min, max);

    static TileSwap SwapOf(Tile tile, Tile? other, Int2 target) => other is null ? new(tile, target) : new(tile, other);
}
