namespace Veyra.Match3;

/// <summary>One move: a tile swaps with an adjacent tile, or moves to an adjacent empty square.</summary>
public sealed class TileSwap
{
    public readonly Tile TileA;

    /// <summary>Null when the target square is empty.</summary>
    public readonly Tile? TileB;

    /// <summary>The tiles' positions before the swap.</summary>
    public Int2 TileAStartPosition { get; }

    public Int2 TileBStartPosition { get; }

    public TileSwap(Tile tileA, Tile tileB)
    {
        TileA = tileA;
        TileB = tileB;
        TileAStartPosition = tileA.Position;
        TileBStartPosition = tileB.Position;
    }

    public TileSwap(Tile tileA, Int2 targetPosition)
    {
        TileA = tileA;
        TileAStartPosition = tileA.Position;
        TileBStartPosition = targetPosition;
    }

    /// <summary>Whether the swap is undone unless it makes a match.</summary>
    public bool MatchRequired => TileA.TileArchetype.SwapType == TileSwapType.SwapMatch
        && (TileB is null || TileB.TileArchetype.SwapType == TileSwapType.SwapMatch);

    /// <summary>Whether it swaps exactly these two squares, in either direction.</summary>
    public bool ContainsPositions(Int2 positionA, Int2 positionB) =>
        (TileAStartPosition == positionA && TileBStartPosition == positionB)
        || (TileAStartPosition == positionB && TileBStartPosition == positionA);

    public override string ToString() =>
        $"({TileAStartPosition.X}, {TileAStartPosition.Y}) -> ({TileBStartPosition.X}, {TileBStartPosition.Y})";

    public bool IsValid(BoardState boardState) => FirstFault(boardState) == SwapFault.None;

    /// <summary>Describes the first reason why the swap is invalid; null if it is valid.</summary>
    public string? SwapInvalidReason(BoardState boardState) => FirstFault(boardState) switch
    {
        SwapFault.None => null,
        SwapFault.NotAdjacent => $"Tile at position {TileA.Position} is not adjacent to position: {TileBStartPosition}",
        SwapFault.FixedA => $"Tile A is a fixed tile (has tile archetype: {TileA.TileArchetype.Name})",
        SwapFault.HeldA => "Tile A is currently can't be swapped",
        SwapFault.AnimatingA => "Tile A is currently animating",
        SwapFault.UnmatchableA => "Tile A cannot be matched with",
        SwapFault.FixedB => $"Tile B is a fixed tile (has tile archetype: {TileB!.TileArchetype.Name})",
        SwapFault.HeldB => "Tile B is currently can't be swapped",
        SwapFault.AnimatingB => "Tile B is currently animating",
        SwapFault.UnmatchableB => "Tile B cannot be matched with",
        SwapFault.RefusedByB => $"Tile B tile archetype 'CanSwap' returned false, tile archetype: {TileB!.TileArchetype}",
        SwapFault.RefusedByA => $"Tile A tile archetype 'CanSwap' returned false, tile archetype: {TileA.TileArchetype}",
        SwapFault.Wall => "There is a wall between these positions",
        SwapFault.OutsideA => "Tile A position is outside active section on board",
        _ => "Tile B position is outside active section on board",
    };

    /// <summary>Whether a swap would be valid now, without creating a <see cref="TileSwap"/>.</summary>
    internal static bool IsValid(BoardState boardState, Tile tileA, Tile? tileB, Int2 targetPosition) =>
        FirstFault(boardState, tileA, tileB, tileA.Position, targetPosition) == SwapFault.None;

    SwapFault FirstFault(BoardState board) => FirstFault(board, TileA, TileB, TileAStartPosition, TileBStartPosition);

    static SwapFault FirstFault(BoardState board, Tile tileA, Tile? tileB, Int2 start, Int2 target)
    {
        if (!tileA.IsAdjacent(target)) return SwapFault.NotAdjacent;
        if (tileA.SwapType == TileSwapType.Fixed) return SwapFault.FixedA;
        if (!tileA.CanSwap) return SwapFault.HeldA;
        if (tileA.Animating) return SwapFault.AnimatingA;
        if (!tileA.CanMatch) return SwapFault.UnmatchableA;
        if (tileB is not null)
        {
            if (tileB.SwapType == TileSwapType.Fixed) return SwapFault.FixedB;
            if (!tileB.CanSwap) return SwapFault.HeldB;
            if (tileB.Animating) return SwapFault.AnimatingB;
            if (!tileB.CanMatch) return SwapFault.UnmatchableB;
            if (Refuses(tileB, tileA)) return SwapFault.RefusedByB;
        }
        if (Refuses(tileA, tileB)) return SwapFault.RefusedByA;
        if (board.Positioning.IsWallBetweenPositions(start, target)) return SwapFault.Wall;
        if (!board.Positioning.IsInPlay(start)) return SwapFault.OutsideA;
        if (!board.Positioning.IsInPlay(target)) return SwapFault.OutsideB;
        return SwapFault.None;

        // Neither tile is fixed here, so only archetypes with their own swap rule can refuse the other one.
        bool Refuses(Tile tile, Tile? other) =>
            (other is null || (tile.Hooks & PieceHooks.Swap) != 0) && !tile.TileArchetype.CanSwap(board, tile, other);
    }
}

/// <summary>Why a swap is invalid, in the order of the checks.</summary>
enum SwapFault
{
    None,
    NotAdjacent,
    FixedA,
    HeldA,
    AnimatingA,
    UnmatchableA,
    FixedB,
    HeldB,
    AnimatingB,
    UnmatchableB,
    RefusedByB,
    RefusedByA,
    Wall,
    OutsideA,
    OutsideB,
}
