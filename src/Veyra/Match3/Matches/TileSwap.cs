namespace Veyra.Match3;

/// <summary>One move: a tile changes places with the tile next to it, or goes into the empty square next to it.</summary>
public sealed class TileSwap
{
    public readonly Tile TileA;

    /// <summary>Null when the target square is empty.</summary>
    public readonly Tile? TileB;

    /// <summary>Where the tiles stood when the swap was made; afterwards they have changed places.</summary>
    public Int2 TileAStartPosition { get; }

    public Int2 TileBStartPosition { get; }

    public TileSwap(Tile _tileA, Tile _tileB)
    {
        TileA = _tileA;
        TileB = _tileB;
        TileAStartPosition = _tileA.Position;
        TileBStartPosition = _tileB.Position;
    }

    public TileSwap(Tile _tileA, Int2 _targetPosition)
    {
        TileA = _tileA;
        TileAStartPosition = _tileA.Position;
        TileBStartPosition = _targetPosition;
    }

    /// <summary>Whether the swap stands only if it makes a match.</summary>
    public bool MatchRequired => TileA.TileArchetype.SwapType == TileSwapType.SwapMatch
        && (TileB is null || TileB.TileArchetype.SwapType == TileSwapType.SwapMatch);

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

    /// <summary>Whether it goes between exactly these two squares, in either direction.</summary>
    public bool ContainsPositions(Int2 _positionA, Int2 _positionB) =>
        (TileAStartPosition == _positionA && TileBStartPosition == _positionB)
        || (TileAStartPosition == _positionB && TileBStartPosition == _positionA);

    public override string ToString() =>
        $"({TileAStartPosition.X}, {TileAStartPosition.Y}) -> ({TileBStartPosition.X}, {TileBStartPosition.Y})";

    SwapFault FirstFault(BoardState board)
    {
        if (!TileA.IsAdjacent(TileBStartPosition)) return SwapFault.NotAdjacent;
        if (TileA.TileArchetype.SwapType == TileSwapType.Fixed) return SwapFault.FixedA;
        if (!TileA.CanSwap) return SwapFault.HeldA;
        if (TileA.Animating) return SwapFault.AnimatingA;
        if (!TileA.CanMatch) return SwapFault.UnmatchableA;
        if (TileB is not null)
        {
            if (TileB.TileArchetype.SwapType == TileSwapType.Fixed) return SwapFault.FixedB;
            if (!TileB.CanSwap) return SwapFault.HeldB;
            if (TileB.Animating) return SwapFault.AnimatingB;
            if (!TileB.CanMatch) return SwapFault.UnmatchableB;
            if (!TileB.TileArchetype.CanSwap(board, TileB, TileA)) return SwapFault.RefusedByB;
        }
        if (!TileA.TileArchetype.CanSwap(board, TileA, TileB)) return SwapFault.RefusedByA;
        if (board.Positioning.IsWallBetweenPositions(TileAStartPosition, TileBStartPosition)) return SwapFault.Wall;
        if (!board.Positioning.IsInsideActiveSection(TileAStartPosition, false)) return SwapFault.OutsideA;
        if (!board.Positioning.IsInsideActiveSection(TileBStartPosition, false)) return SwapFault.OutsideB;
        return SwapFault.None;
    }
}
