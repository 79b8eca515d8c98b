namespace Veyra.Match3;

public sealed partial class BoardState
{
    /// <summary>Every tile, column by column. A tile that covers several squares comes once for each.</summary>
    public IEnumerable<Tile> AllTiles
    {
        get
        {
            foreach (var tile in Tiles.Items)
                if (tile is not null) yield return tile;
        }
    }

    /// <summary>Every cell, column by column and on each square from the lowest layer up.</summary>
    public IEnumerable<Cell> AllCells
    {
        get
        {
            foreach (var cell in Cells.Items)
                if (cell is not null) yield return cell;
        }
    }

    /// <summary>Every square, with or without a cell, column by column.</summary>
    public IEnumerable<Int2> AllPositions
    {
        get
        {
            for (int x = 0; x < Tiles.Width; x++)
                for (int y = 0; y < Tiles.Height; y++)
                    yield return new(x, y);
        }
    }

    /// <summary>A fingerprint of everything that lies on the board, the same in every run.</summary>
    public int LayoutHashCode
    {
        get
        {
            int hash = 17;
            foreach (var cell in Cells.Items)
                if (cell is not null) hash = hash * 31 + cell.LayoutHash;
            foreach (var tile in Tiles.Items)
                if (tile is not null) hash = hash * 31 + tile.LayoutHash;
            return hash;
        }
    }

    /// <summary>Whether some goal still needs the tile. What rules take away or replace is chosen among the others.</summary>
    public bool TileRequired(Tile _tile)
    {
        foreach (var goal in Goals)
            if (goal.TileRequired(_tile)) return true;
        return false;
    }

    public bool HomingPositionReserved(Int2 _position)
    {
        foreach (var target in MarkedHomingPositions)
            if (target.TargetPos == _position) return true;
        return false;
    }

    /// <summary>Ends one reservation. Another may be equal to it, so they are told apart by identity.</summary>
    /// <returns>Whether there was still one.</returns>
    public bool ReleaseHomingTarget(HomingTarget _target)
    {
        int index = MarkedHomingPositions.FindIndex(reserved => ReferenceEquals(reserved, _target));
        if (index >= 0) MarkedHomingPositions.RemoveAt(index);
        return index >= 0;
    }

    /// <summary>The colour at a rank, 0 being the most common; null when there are fewer colours.</summary>
    /// <remarks>Of equally common colours the one that a sweep meets first ranks higher.</remarks>
    public TileColour? GetPopularBoardColour(int _popularityIndex, Predicate<StandardColour_Tile>? _tilePredicate = null)
    {
        var counts = new List<(TileColour Colour, int Count)>();
        foreach (var tile in Tiles.Items)
        {
            if (tile is not StandardColour_Tile gem || _tilePredicate?.Invoke(gem) == false) continue;
            int known = counts.FindIndex(entry => entry.Colour == gem.Colour);
            if (known < 0) counts.Add((gem.Colour, 1));
            else counts[known] = (gem.Colour, counts[known].Count + 1);
        }
        if ((uint)_popularityIndex >= (uint)counts.Count) return null;
        return counts.OrderByDescending(entry => entry.Count).ElementAt(_popularityIndex).Colour;
    }
}
