namespace Veyra.Match3;

/// <summary>One move: a tile changes places with the tile next to it, or goes into the empty square next to it.</summary>
public sealed partial class TileSwap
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

    /// <summary>Whether it goes between exactly these two squares, in either direction.</summary>
    public bool ContainsPositions(Int2 _positionA, Int2 _positionB) =>
        (TileAStartPosition == _positionA && TileBStartPosition == _positionB)
        || (TileAStartPosition == _positionB && TileBStartPosition == _positionA);

    public override string ToString() =>
        $"({TileAStartPosition.X}, {TileAStartPosition.Y}) -> ({TileBStartPosition.X}, {TileBStartPosition.Y})";
}
