using Veyra.Analytics;

namespace Veyra.Match3;

/// <summary>Makes swaps, checks whether a move is left, and shuffles when there is none.</summary>
public sealed class BoardStateMoves
{
    readonly BoardState boardState;
    readonly HashSet<Int2> preventShufflePositions;

    public BoardStateMoves(BoardState boardState, IEnumerable<Int2> preventShufflePositions)
    {
        this.boardState = boardState;
        this.preventShufflePositions = [.. preventShufflePositions];
    }

    /// <summary>For a copied board.</summary>
    internal BoardStateMoves(BoardState boardState, BoardStateMoves source)
    {
        this.boardState = boardState;
        // Never changes after construction, so copies share it.
        preventShufflePositions = source.preventShufflePositions;
        MoveMadeSinceLastRest = source.MoveMadeSinceLastRest;
    }

    /// <summary>Squares whose tiles a shuffle leaves alone.</summary>
    public IReadOnlySet<Int2> PreventShufflePositions => preventShufflePositions;

    /// <summary>Bombs placed because no move was left.</summary>
    public int NoMovesRecoveryCount { get; set; }

    /// <summary>Whether to run the hooks for after a move at the next rest.</summary>
    public bool MoveMadeSinceLastRest { get; set; }

    /// <summary>The last swap on this board, whether a real move or a trial.</summary>
    public TileSwap? LastSwap { get; private set; }

    public void LogMoveMade() => MoveMadeSinceLastRest = true;

    /// <summary>Makes a swap on the grid. If it isn't valid, returns false and changes nothing.</summary>
    public bool SwapTiles(TileSwap swap, bool logOnFailure)
    {
        if (!swap.IsValid(boardState))
        {
            if (!logOnFailure) return false;
            string complaint = $"Tile swap is invalid {swap}, reason: {swap.SwapInvalidReason(boardState)}";
            EngineLog.Error(complaint);
            AnalyticsManager.ReportException(new InvalidOperationException(complaint));
            return false;
        }
        if (boardState.Tiles[swap.TileA.Position] != swap.TileA || boardState.Tiles[swap.TileBStartPosition] != swap.TileB)
        {
            if (logOnFailure)
                EngineLog.Error("Board state is invalid, swap tile not at expected position on level "
                    + $"{boardState.LevelProperties.LevelName}. Expected pos: {swap.TileA.Position}");
            return false;
        }
        Exchange(swap.TileA, swap.TileB, swap.TileBStartPosition);
        LastSwap = swap;
        return true;
    }

    /// <summary>Notifies both tiles of a swap, before it is known whether it will be undone.</summary>
    public void OnAttemptSwap(TileSwap swap)
    {
        swap.TileA.TileArchetype.OnAttemptSwap(swap.TileA, swap.TileB, boardState);
        swap.TileB?.TileArchetype.OnAttemptSwap(swap.TileB, swap.TileA, boardState);
    }

    void Exchange(Tile tile, Tile? other, Int2 target)
    {
        var from = tile.Position;
        boardState.Tiles[from] = other;
        boardState.Tiles[target] = tile;
        tile.Position = target;
        if (other is not null) other.Position = from;
    }

    /// <summary>Tiles that can move only by making a match.</summary>
    readonly List<Tile> workingTiles = [];

    ColourLines? colourLines;

    /// <summary>Whether the player has a move left. Looks first for moves that need no trial swap.</summary>
    /// <remarks>A trial swap sets <see cref="LastSwap"/>, like a move.</remarks>
    public bool IsMovePossible()
    {
        workingTiles.Clear();
        boardState.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        foreach (var tile in boardState.Tiles.Items)
        {
            if (tile is null || !IsInPlay(tile.Position, min, max)) continue;
            if (tile.TileArchetype.CanTap(tile)) return true;
            if (tile is not { CanSwap: true }) continue;
            if (tile.SwapType == TileSwapType.SwapAlways)
            {
                foreach (var step in DirectionUtils.DirectionVectors)
                    if (CanSwapFreely(tile, tile.Position + step)) return true;
            }
            else if (tile is { CanMatch: true, SwapType: TileSwapType.SwapMatch }) workingTiles.Add(tile);
        }
        foreach (var tile in workingTiles)
            foreach (var step in DirectionUtils.DirectionVectors)
                if (CanSwapToMatch(tile, tile.Position + step) && TrialMakesMatch(tile, tile.Position + step, min, max))
                    return true;
        return false;
    }

    /// <summary>Adds every move of the board, in the order of its tiles: taps, then swaps in each direction.</summary>
    internal void FindAllMoves(List<AIMove> moves)
    {
        boardState.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        colourLines ??= new(boardState.Tiles.Width, boardState.Tiles.Height);
        // Lines left behind in another section make no move here.
        var last = new Int2(Math.Min(max.X, boardState.Tiles.Width - 1), Math.Min(max.Y, boardState.Tiles.Height - 1));
        colourLines.Read(boardState.Tiles, min, last);
        bool anyBefore = colourLines.FindLines();
        if (!anyBefore) colourLines.FindExchanges();
        foreach (var tile in boardState.Tiles.Items)
        {
            if (tile is null) continue;
            int exchanges = anyBefore ? ColourLines.AllExchanges : colourLines.GetExchanges(tile.Position);
            // Most gems have nowhere to go.
            if ((exchanges != 0 || !tile.MovesOnlyIntoLines) && IsInPlay(tile.Position, min, max)) AddMoves(tile, exchanges, moves);
        }
    }

    void AddMoves(Tile tile, int exchanges, List<AIMove> moves)
    {
        if (!tile.MovesOnlyIntoLines && tile.TileArchetype.CanTap(tile)) moves.Add(new(AIMove.MoveType.TapTile, tile.Position));
        if (!tile.CanSwap || tile.SwapType == TileSwapType.Fixed || !tile.CanMatch) return;
        bool choosesColour = !tile.MovesOnlyIntoLines && tile.TileArchetype is IColourChooser;
        foreach (var step in DirectionUtils.DirectionVectors)
        {
            var target = tile.Position + step;
            if (tile.SwapType == TileSwapType.SwapAlways)
            {
                if (CanSwapFreely(tile, target)) moves.Add(new(AIMove.MoveType.SwapTiles, tile.Position, target));
            }
            else if (((exchanges & ColourLines.FirstExchange) != 0 || choosesColour) && CanSwapToMatch(tile, target)
                && FindMatchColour(tile, target, exchanges & ColourLines.FirstExchange, choosesColour) is { } colour)
                moves.Add(new(AIMove.MoveType.SwapTiles, tile.Position, target, colour));
            exchanges >>= 2;
        }
    }

    /// <summary>Undoes a trial swap. A kind may refuse to be swapped back, but the board has to be restored.</summary>
    internal void TakeBack(Tile tile, Tile? other, Int2 start)
    {
        if (!SwapTiles(SwapOf(tile, other, start), false)) Exchange(tile, other, start);
    }

    /// <summary>The colour of the first match in play after a swap; null when it makes none.</summary>
    TileColour? FindMatchColour(Tile tile, Int2 target, int exchange, bool choosesColour)
    {
        // If only one of the two tiles gets into a line, its colour is the answer.
        if (exchange == ColourLines.ByThis) return colourLines!.ColourAt(tile.Position);
        if (exchange == ColourLines.ByOther) return colourLines!.ColourAt(target);
        return colourLines!.ColourAfterExchange(tile.Position, target) ?? (choosesColour ? FindChosenColour(tile, target) : null);
    }

    TileColour? FindChosenColour(Tile tile, Int2 target)
    {
        var other = boardState.Tiles[target];
        var lastSwap = LastSwap;
        var start = tile.Position;
        if (!SwapTiles(SwapOf(tile, other, target), false)) return null;
        var colour = ChosenMatch(tile)?.MatchColour;
        TakeBack(tile, other, start);
        LastSwap = lastSwap;
        return colour;
    }

    // Makes the swap on the grid, looks for matches around it, and undoes it.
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

    /// <summary>The best match for a gem that chooses its colour, where it is now.</summary>
    TileMatch? ChosenMatch(Tile tile) => (tile.TileArchetype as IColourChooser)?.FindBestMatch(tile, boardState);

    /// <summary>For tiles whose swaps need no match.</summary>
    bool CanSwapFreely(Tile tile, Int2 target) =>
        boardState.Positioning.CellCanAcceptTile(target) && TileSwap.IsValid(boardState, tile, boardState.Tiles[target], target);

    /// <summary>For tiles whose swaps need a match. Doesn't check whether there is one.</summary>
    bool CanSwapToMatch(Tile tile, Int2 target) => CanSwapFreely(tile, target)
        && boardState.Tiles[target] is null or { SwapType: TileSwapType.SwapMatch };

    bool IsInPlay(Int2 position, Int2 min, Int2 max) =>
        boardState.Positioning.IsInsideBoard(position) && MatchAnalyzer.IsInsideBounds(position, min, max);

    static TileSwap SwapOf(Tile tile, Tile? other, Int2 target) => other is null ? new(tile, target) : new(tile, other);

    /// <summary>How many arrangements to try without matches on the board, and then as many with.</summary>
    const int AttemptsOfEachKind = 1000;

    /// <summary>Raised at the end of every shuffle, successful or not.</summary>
    public event Action? Shuffle;

    public int ShuffleCount { get; private set; }

    /// <summary>Rearranges the gems until there is a move. Returns false when no such arrangement was found.</summary>
    public bool ShuffleUntilPossibleMove()
    {
        ShuffleCount++;
        Tile[] tiles = [.. boardState.AllTiles.Where(CanBeShuffled)];
        var keys = new float[tiles.Length];
        boardState.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        bool found = false;
        for (int attempt = 0; attempt < 2 * AttemptsOfEachKind && !found; attempt++)
        {
            ShuffleOnce(tiles, keys);
            bool mayMatch = attempt >= AttemptsOfEachKind;
            found = (mayMatch || !boardState.Matches.MatchAnalyzer.HasMatches(boardState.Tiles, min, max)) && IsMovePossible();
        }
        Shuffle?.Invoke();
        return found;
    }

    bool CanBeShuffled(Tile tile) => !preventShufflePositions.Contains(tile.Position)
        && tile.TileArchetype.HasTag(TileTag.StandardColour)
        && tile.CanSwap
        && boardState.Positioning.IsInPlay(tile.Position);

    // Puts the tiles in a random order, then exchanges the first with the last, the second with the last but one, and so on.
    void ShuffleOnce(Tile[] tiles, float[] keys)
    {
        for (int i = 0; i < keys.Length; i++) keys[i] = boardState.Random.Real();
        SortStably(keys, tiles);
        for (int i = 0; i < tiles.Length / 2; i++)
        {
            var other = tiles[tiles.Length - 1 - i];
            Exchange(tiles[i], other, other.Position);
        }
    }

    // Insertion sort: equal keys keep their order, and nothing is allocated in up to two thousand attempts.
    static void SortStably(float[] keys, Tile[] tiles)
    {
        for (int i = 1; i < keys.Length; i++)
        {
            float key = keys[i];
            var tile = tiles[i];
            int to = i;
            for (; to > 0 && keys[to - 1] > key; to--)
            {
                keys[to] = keys[to - 1];
                tiles[to] = tiles[to - 1];
            }
            keys[to] = key;
            tiles[to] = tile;
        }
    }
}
