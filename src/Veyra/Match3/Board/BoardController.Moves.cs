namespace Veyra.Match3;

partial class BoardController
{
    /// <summary>Makes the player's swap. False when it is refused, or taken back because it needs a match and makes none.</summary>
    public bool SwapTiles(TileSwap _swap)
    {
        recording?.RecordMove(BoardState, new AIMove(AIMove.MoveType.SwapTiles, _swap.TileAStartPosition, _swap.TileBStartPosition));
        var start = _swap.TileA.Position;
        if (!BoardState.Moves.SwapTiles(_swap, true))
        {
            recording?.PopLastSnapshot();
            return false;
        }
        BoardState.Moves.OnAttemptSwap(_swap);
        // A tile that the attempt itself has seized stays where it is.
        if (_swap.MatchRequired && !MakesMatch(_swap) && _swap.TileA.CanSwap && _swap.TileB is null or { CanSwap: true })
        {
            BoardState.Moves.TakeBack(_swap.TileA, _swap.TileB, start);
            recording?.PopLastSnapshot();
            return false;
        }
        currentComboCount = 0;
        _swap.TileA.TileArchetype.OnSwapped(_swap.TileA, _swap.TileB, BoardState);
        _swap.TileB?.TileArchetype.OnSwapped(_swap.TileB, _swap.TileA, BoardState);
        BoardState.Moves.LogMoveMade();
        UpdateBoard();
        TurnsMade++;
        BoardState.QueueOnTurnCallbacks = true;
        return true;
    }

    /// <summary>Tries a swap and puts everything back.</summary>
    public bool SwapResultsInMatch(TileSwap _swap)
    {
        var start = _swap.TileA.Position;
        if (!BoardState.Moves.SwapTiles(_swap, false)) return false;
        bool makesMatch = MakesMatch(_swap);
        BoardState.Moves.TakeBack(_swap.TileA, _swap.TileB, start);
        return makesMatch;
    }

    public void TapTile(Tile _tile)
    {
        TurnsMade++;
        BoardState.QueueOnTurnCallbacks = true;
        currentComboCount = 0;
        _tile.TileArchetype.OnTapped(_tile, BoardState);
        recording?.RecordMove(BoardState, new AIMove(AIMove.MoveType.TapTile, _tile.Position));
        BoardState.Moves.LogMoveMade();
        UpdateBoard();
    }

    /// <summary>Runs one tick, and goes on to the next section when the present one is done.</summary>
    public void UpdateBoard()
    {
        BoardState.Tick();
        OnTick?.Invoke();
        recording?.TakeSnapshop(BoardState);
        if (BoardState.IsLastSection || !BoardState.ActiveSection.CanProgress(this)) return;
        BoardState.ActiveSection.OnDeactivated(this);
        BoardState.SetNextSectionActive();
        BoardState.ActiveSection.OnActivated(this);
        OnSectionComplete?.Invoke();
    }

    bool MakesMatch(TileSwap swap)
    {
        BoardState.Positioning.GetActiveSectionBounds(false, out var min, out var max);
        return BoardState.Matches.MatchAnalyzer.HasMatches(BoardState.Tiles, min, max, swap);
    }
}
