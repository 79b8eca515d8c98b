namespace Veyra.Match3;

public sealed partial class TileSwap
{
    public bool IsValid(BoardState _boardState) => FirstFault(_boardState) == SwapFault.None;

    /// <summary>The first reason why the swap can't be made, in words; null when it can.</summary>
    public string? SwapInvalidReason(BoardState _boardState) => FirstFault(_boardState) switch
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

    /// <summary>Whether such a swap could be made now, without making the record of it.</summary>
    internal static bool IsValid(BoardState _boardState, Tile _tileA, Tile? _tileB, Int2 _targetPosition) =>
        FirstFault(_boardState, _tileA, _tileB, _tileA.Position, _targetPosition) == SwapFault.None;

    SwapFault FirstFault(BoardState board) => FirstFault(board, TileA, TileB, TileAStartPosition, TileBStartPosition);

    static SwapFault FirstFault(BoardState board, Tile tileA, Tile? tileB, Int2 start, Int2 target)
    {
        if (!tileA.IsAdjacent(target)) return SwapFault.NotAdjacent;
        if (tileA.TileArchetype.SwapType == TileSwapType.Fixed) return SwapFault.FixedA;
        if (!tileA.CanSwap) return SwapFault.HeldA;
        if (tileA.Animating) return SwapFault.AnimatingA;
        if (!tileA.CanMatch) return SwapFault.UnmatchableA;
        if (tileB is not null)
        {
            if (tileB.TileArchetype.SwapType == TileSwapType.Fixed) return SwapFault.FixedB;
            if (!tileB.CanSwap) return SwapFault.HeldB;
            if (tileB.Animating) return SwapFault.AnimatingB;
            if (!tileB.CanMatch) return SwapFault.UnmatchableB;
            if (!tileB.TileArchetype.CanSwap(board, tileB, tileA)) return SwapFault.RefusedByB;
        }
        if (!tileA.TileArchetype.CanSwap(board, tileA, tileB)) return SwapFault.RefusedByA;
        if (board.Positioning.IsWallBetweenPositions(start, target)) return SwapFault.Wall;
        if (!board.Positioning.IsInPlay(start)) return SwapFault.OutsideA;
        if (!board.Positioning.IsInPlay(target)) return SwapFault.OutsideB;
        return SwapFault.None;
    }
}
