namespace Veyra.Match3;

/// <summary>Finds the pieces of a copied board that stand for those of its source.</summary>
public readonly struct BoardCopy(BoardState _source, BoardState _copy)
{
    public BoardState Source { get; } = _source;
    public BoardState Copy { get; } = _copy;

    /// <summary>The copy of a tile; null when the source's tile no longer stands on its board.</summary>
    public Tile? Of(Tile? _tile)
    {
        if (_tile is null) return null;
        if (Source.Tiles.Contains(_tile.Position) && Source.Tiles[_tile.Position] == _tile) return Copy.Tiles[_tile.Position];
        int index = Array.IndexOf(Source.Tiles.Items, _tile);
        return index < 0 ? null : Copy.Tiles.Items[index];
    }

    /// <summary>The copy of a tile that may have left its board already, while something that it began goes on.</summary>
    public T OfDeparted<T>(T _tile) where T : Tile
    {
        if (Of(_tile) is T copied) return copied;
        var departed = (T)_tile.Copy();
        departed.OnBoardCopied(this);
        return departed;
    }

    /// <summary>The copy of a cell; null when the source's cell no longer lies on its board.</summary>
    public Cell? Of(Cell? _cell)
    {
        if (_cell is null) return null;
        int index = Array.IndexOf(Source.Cells.Items, _cell);
        return index < 0 ? null : Copy.Cells.Items[index];
    }

    /// <summary>The copied board's own entry for a reserved target.</summary>
    public HomingTarget Of(HomingTarget _reserved)
    {
        int index = Source.MarkedHomingPositions.FindIndex(target => ReferenceEquals(target, _reserved));
        return index < 0 ? _reserved : Copy.MarkedHomingPositions[index];
    }
}
