namespace Veyra.Match3;

/// <summary>One match found on a board.</summary>
public struct TileMatch
{
    /// <summary>Where a tile that this match creates is placed.</summary>
    public Int2 CreateNewTilePosition;

    /// <summary>Every tile once, in the order found; at least three.</summary>
    public Tile[] Tiles;

    /// <summary>The tiles where a crossing row was found, one per row. Null if there are none.</summary>
    public Tile[]? RowIntersections;

    /// <summary>The rows of three or more: crossing rows first, then the one that the match started with. A box isn't a row.</summary>
    public Tile[][]? Rows;

    public TileMatchType MatchType;
    public TileColour MatchColour;

    public TileMatch(TileColour colour, Tile[] tiles, Tile[]? rowIntersections, Tile[][]? rows, TileMatchType matchType, TileSwap? swap)
    {
        Tiles = tiles;
        RowIntersections = rowIntersections;
        Rows = rows;
        MatchType = matchType;
        MatchColour = colour;
        CreateNewTilePosition = FindNewTilePosition(swap);
    }

    public readonly bool MatchWillSpawnBooster => Tiles.Length > 3;

    public readonly int LargestRowLength
    {
        get
        {
            int largest = 0;
            foreach (var row in Rows ?? []) largest = Math.Max(largest, row.Length);
            return largest;
        }
    }

    public readonly bool ContainsTileAtPos(Int2 position) => TileAt(position) is not null;

    public override readonly string ToString() =>
        $"{MatchColour}:{string.Join(",", Tiles.Select(tile => $"({tile.Position.X},{tile.Position.Y})"))}";

    // Where the player moved a tile of the match, else where rows cross, else the middle; preferably on a tile that can be swapped.
    readonly Int2 FindNewTilePosition(TileSwap? swap)
    {
        var position = (RowIntersections is { } crossings ? crossings[0] : Tiles[Tiles.Length / 2]).Position;
        if (swap is not null)
        {
            foreach (var tile in Tiles)
            {
                if (tile.Position != swap.TileAStartPosition && tile.Position != swap.TileBStartPosition) continue;
                position = tile.Position;
                break;
            }
        }
        if (TileAt(position) is { CanSwap: false })
        {
            foreach (var tile in Tiles)
                if (tile.CanSwap) return tile.Position;
        }
        return position;
    }

    readonly Tile? TileAt(Int2 position)
    {
        foreach (var tile in Tiles)
            if (tile.Position == position) return tile;
        return null;
    }
}

/// <summary>The shape of a match.</summary>
public enum TileMatchType
{
    /// <summary>A 2 by 2 box that no row crosses.</summary>
    Box = 0,

    HorizontalRow = 1,
    VerticalRow = 2,

    /// <summary>Any of these, crossed by at least one more row.</summary>
    MultiRow = 3,
}
