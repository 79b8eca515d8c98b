namespace Veyra.Match3;

/// <summary>Knows where tiles may stand and where they fall, and moves those that fall one step a tick.</summary>
public sealed partial class BoardStatePositioning
{
    readonly BoardState boardState;
    readonly int width, height, cellLayers;

    public BoardStatePositioning(BoardState _boardState)
    {
        boardState = _boardState;
        width = _boardState.Tiles.Width;
        height = _boardState.Tiles.Height;
        cellLayers = _boardState.Cells.Layers;
        hasNonStandardGravity = HasNonStandardGravity();
    }

    /// <summary>For a copied board, whose tiles fall as those of its source.</summary>
    internal BoardStatePositioning(BoardState _boardState, BoardStatePositioning _source)
    {
        boardState = _boardState;
        width = _source.width;
        height = _source.height;
        cellLayers = _source.cellLayers;
        hasNonStandardGravity = _source.hasNonStandardGravity;
        passCount = _source.passCount;
    }

    public int Width => width;

    public int Height => height;

    public bool IsInsideBoard(Int2 _point) => IsInsideBoard(_point.X, _point.Y);

    bool IsInsideBoard(int x, int y) => (uint)x < (uint)width && (uint)y < (uint)height;

    /// <summary>The corners of the section in play, both inside. Without its border only the lower corner moves in.</summary>
    public void GetActiveSectionBounds(bool _includeBorder, out Int2 _min, out Int2 _max)
    {
        var corner = boardState.ActiveSection.Position;
        int border = _includeBorder ? 0 : 1;
        _min = new(Math.Clamp(corner.X + border, 0, width), Math.Clamp(corner.Y + border, 0, height));
        _max = new(Math.Clamp(corner.X + BoardState.SectionSize.X - 1, 0, width), Math.Clamp(corner.Y + BoardState.SectionSize.Y - 1, 0, height));
    }

    /// <summary>Inside the section in play and not on its border: only there are tiles matched, swapped and damaged.</summary>
    public bool IsInPlay(Int2 _position) => IsInsideActiveSection(_position, false);

    public bool IsInsideActiveSection(Int2 _position, bool _includeBorder)
    {
        if (!IsInsideBoard(_position)) return false;
        GetActiveSectionBounds(_includeBorder, out var min, out var max);
        return _position.X >= min.X && _position.X <= max.X && _position.Y >= min.Y && _position.Y <= max.Y;
    }

    /// <summary>The lowest cell of a square that fits.</summary>
    /// <param name="_mustHoldTiles">Only a cell on which tiles stand.</param>
    /// <param name="_allowFallTiles">Then also one through which they fall.</param>
    public Cell? GetCellAtPosition(Int2 _position, bool _mustHoldTiles = false, bool _allowFallTiles = false)
    {
        if (!IsInsideBoard(_position)) return null;
        foreach (var cell in boardState.Cells.At(_position))
        {
            if (cell is null) continue;
            if (!_mustHoldTiles || cell.CellArchetype.AllowTiles || (_allowFallTiles && cell.CellArchetype.AllowFall)) return cell;
        }
        return null;
    }

    public bool CellCanAcceptTile(Int2 _position) => GetCellAtPosition(_position, true) is not null;

    public bool CellExistsAtPosition(Int2 _position) => GetCellAtPosition(_position) is not null;

    public bool AnyCellHasTag(Int2 _position, CellTag _tag) => AnyCellHasTag(_position, _tag, out _);

    public bool AnyCellHasTag(Int2 _position, CellTag _tag, out Cell? _cell)
    {
        _cell = null;
        if (!IsInsideBoard(_position)) return false;
        foreach (var cell in boardState.Cells.At(_position))
        {
            if (cell is null || !cell.CellArchetype.HasTag(_tag)) continue;
            _cell = cell;
            return true;
        }
        return false;
    }
}
