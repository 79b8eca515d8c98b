namespace Veyra.Match3;

/// <summary>Carries out swaps, knows whether a move is left, and shuffles when none is.</summary>
public sealed partial class BoardStateMoves
{
    readonly BoardState boardState;
    readonly HashSet<Int2> preventShufflePositions;

    public BoardStateMoves(BoardState _boardState, IEnumerable<Int2> _preventShufflePositions)
    {
        boardState = _boardState;
        preventShufflePositions = [.. _preventShufflePositions];
    }

    /// <summary>For a copied board.</summary>
    internal BoardStateMoves(BoardState _boardState, BoardStateMoves _source)
    {
        boardState = _boardState;
        // Never changes after construction, so copies share it.
        preventShufflePositions = _source.preventShufflePositions;
        MoveMadeSinceLastRest = _source.MoveMadeSinceLastRest;
    }

    /// <summary>Squares whose tiles a shuffle leaves alone.</summary>
    public IReadOnlySet<Int2> PreventShufflePositions => preventShufflePositions;

    /// <summary>Bombs placed because no move was left.</summary>
    public int NoMovesRecoveryCount { get; set; }

    /// <summary>The rest that follows runs the hooks for after a move.</summary>
    public bool MoveMadeSinceLastRest { get; set; }

    /// <summary>The last swap on this board, be it a move or a trial.</summary>
    public TileSwap? LastSwap { get; private set; }

    public void LogMoveMade() => MoveMadeSinceLastRest = true;

    /// <summary>Makes a swap on the grid. Nothing happens, and the answer is false, when it isn't valid.</summary>
    public bool SwapTiles(TileSwap _swap, bool _logOnFailure)
    {
        if (!_swap.IsValid(boardState))
        {
            if (_logOnFailure) EngineLog.Error($"Tile swap is invalid {_swap}, reason: {_swap.SwapInvalidReason(boardState)}");
            return false;
        }
        if (boardState.Tiles[_swap.TileA.Position] != _swap.TileA || boardState.Tiles[_swap.TileBStartPosition] != _swap.TileB)
        {
            if (_logOnFailure) EngineLog.Error($"Board state is invalid, swap tile not at expected position on level {boardState.LevelProperties.LevelName}. Expected pos: {_swap.TileA.Position}");
            return false;
        }
        Exchange(_swap.TileA, _swap.TileB, _swap.TileBStartPosition);
        LastSwap = _swap;
        return true;
    }

    /// <summary>Tells both tiles of a swap that was carried out, before it is known whether it stands.</summary>
    public void OnAttemptSwap(TileSwap _swap)
    {
        _swap.TileA.TileArchetype.OnAttemptSwap(_swap.TileA, _swap.TileB, boardState);
        _swap.TileB?.TileArchetype.OnAttemptSwap(_swap.TileB, _swap.TileA, boardState);
    }

    void Exchange(Tile tile, Tile? other, Int2 target)
    {
        var from = tile.Position;
        boardState.Tiles[from] = other;
        boardState.Tiles[target] = tile;
        tile.Position = target;
        if (other is not null) other.Position = from;
    }
}
