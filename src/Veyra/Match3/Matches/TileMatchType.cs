namespace Veyra.Match3;

/// <summary>The shape of a match.</summary>
public enum TileMatchType
{
    /// <summary>A square of 2 by 2, with no row across.</summary>
    Box = 0,

    HorizontalRow = 1,
    VerticalRow = 2,

    /// <summary>Any of these with at least one more row that crosses it.</summary>
    MultiRow = 3,
}
