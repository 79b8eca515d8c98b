namespace Veyra.Match3;

/// <summary>A move, as used by the hint search and by recordings. A swap equals its reverse.</summary>
public readonly struct AIMove(AIMove.MoveType type, Int2 tileA, Int2 tileB = default, TileColour? matchColour = null)
    : IEquatable<AIMove>
{
    public readonly MoveType Type = type;

    /// <summary>The tapped tile, or the one that is moved.</summary>
    public readonly Int2 TileA = tileA;

    /// <summary>The square to swap with.</summary>
    public readonly Int2 TileB = tileB;

    /// <summary>The colour that a swap is expected to match, when the search knows it.</summary>
    public readonly TileColour? MatchColour = matchColour;

    public static bool operator ==(AIMove left, AIMove right) => left.Equals(right);

    public static bool operator !=(AIMove left, AIMove right) => !left.Equals(right);

    public bool Equals(AIMove other) => Type == other.Type && MatchColour == other.MatchColour
        && ((TileA == other.TileA && TileB == other.TileB) || (Type == MoveType.SwapTiles && TileA == other.TileB && TileB == other.TileA));

    public override bool Equals(object? other) => other is AIMove move && Equals(move);

    public override int GetHashCode() => HashCode.Combine(Type, MatchColour, TileA.GetHashCode() ^ TileB.GetHashCode());

    public override string ToString() =>
        Type == MoveType.SwapTiles ? $"({TileA.X},{TileA.Y})-({TileB.X},{TileB.Y})" : $"({TileA.X},{TileA.Y})";

    public enum MoveType
    {
        TapTile = 0,
        SwapTiles = 1,
    }
}

/// <summary>How the search ranks moves. Ties are broken at random, except in the heuristic search.</summary>
public enum AIMoveSearchType
{
    Random = 0,

    /// <summary>Progress towards the goals, then nearness to what they still need.</summary>
    BestForGoal = 1,

    /// <summary>The same, including the best move after it.</summary>
    BestForGoal2SearchDepth = 2,

    MostTilesDestroyedOrMatched = 3,
    HueristicSearch = 4,

    /// <summary>The largest immediate match, which is what idle players are shown.</summary>
    LargestMatch = 5,
}
