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
        _max = new(Math.Clamp(corner.X + BoardState.SectionSize.X - 1, 0, width),
            Math.Clamp(corner.Y + BoardState.SectionSize.Y - 1, 0, height));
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

    static readonly CachedCellData[] EmptyCellCache = [];

    /// <summary>By square, in sweep order; empty until somebody asks.</summary>
    CachedCellData[] cachedCells = EmptyCellCache;

    FallTargets[] fallTargets = [];

    /// <summary>Chooses the general way to find tiles that begin to fall.</summary>
    bool hasNonStandardGravity;

    /// <summary>From now on tiles may fall in any direction.</summary>
    public void SetNonStandardGravity() => hasNonStandardGravity = true;

    /// <summary>Has to be called when a cell's gravity, or where its tiles fall to, has changed.</summary>
    public void ClearCellCache() => cachedCells = EmptyCellCache;

    /// <summary>Whether the player has to be shown where tiles fall.</summary>
    public bool HasNonStandardGravityCells()
    {
        foreach (var cell in boardState.Cells.Items)
            if (cell is not null && cell.Gravity != Direction.Down) return true;
        return false;
    }

    /// <summary>Where tiles on this square fall; null where none stand.</summary>
    public Direction? GetCellGravityAtPosition(Int2 _position)
    {
        var cell = GetCachedCellAtPosition(_position);
        return cell.AllowTiles ? cell.Gravity : null;
    }

    /// <summary>The square against gravity.</summary>
    public Int2 GetNegativeTileFallDownPosition(Int2 _position) => GetCellGravityAtPosition(_position) is { } gravity
        ? _position - DirectionUtils.GetDirectionVector(gravity)
        : _position;

    CachedCellData GetCachedCellAtPosition(Int2 position)
    {
        if (cachedCells.Length == 0) ConstructCellCache();
        return IsInsideBoard(position) ? cachedCells[position.X * height + position.Y] : default;
    }

    void ConstructCellCache()
    {
        var cells = new CachedCellData[width * height];
        for (int i = 0; i < boardState.Cells.Items.Length; i++)
        {
            if (boardState.Cells.Items[i] is not { } cell) continue;
            var kind = cell.CellArchetype;
            ref var square = ref cells[i / cellLayers];
            // The lowest layer that lets tiles stand or fall decides.
            if (square.AllowTiles || square.AllowFall || !(kind.AllowTiles || kind.AllowFall)) continue;
            square = new()
            {
                AllowTiles = kind.AllowTiles,
                AllowFall = kind.AllowFall,
                FallPosition = kind.GetFallPosition(cell, boardState),
                Gravity = cell.Gravity,
            };
        }
        cachedCells = cells;
        fallTargets = new FallTargets[cells.Length];
        for (int i = 0; i < cells.Length; i++)
        {
            var position = new Int2(i / height, i % height);
            bool leadsOn = GetCachedCellAtPosition(cells[i].FallPosition) is { AllowTiles: true } or { AllowFall: true };
            fallTargets[i] = new(IndexOf(leadsOn ? cells[i].FallPosition : null), IndexOf(GetFallDownLeftPosition(position)),
                IndexOf(GetFallDownRightPosition(position)));
        }
    }

    FallTargets GetFallTargets(Int2 position)
    {
        if (cachedCells.Length == 0) ConstructCellCache();
        return fallTargets[position.X * height + position.Y];
    }

    Int2? PositionOf(int square) => square < width * height ? new Int2(square / height, square % height) : null;

    int IndexOf(Int2? position) => position is { } place ? place.X * height + place.Y : width * height;

    bool HasNonStandardGravity()
    {
        foreach (var cell in boardState.Cells.Items)
        {
            if (cell is null || !(cell.CellArchetype.AllowTiles || cell.CellArchetype.AllowFall)) continue;
            if (cell.Gravity != Direction.Down || cell.CellArchetype.HasNonStandardGravity) return true;
        }
        return false;
    }

    public bool IsWallAtDirection(Int2 _position, Direction _direction) => _direction switch
    {
        Direction.Up => IsWallBelow(_position.X, _position.Y - 1),
        Direction.Down => IsWallBelow(_position.X, _position.Y),
        Direction.Left => IsWallRightOf(_position.X - 1, _position.Y),
        _ => IsWallRightOf(_position.X, _position.Y),
    };

    /// <summary>For two neighbours.</summary>
    public bool IsWallBetweenPositions(Int2 _positionA, Int2 _positionB) => _positionA.X == _positionB.X
        ? IsWallBelow(_positionA.X, _positionA.Y >= _positionB.Y ? _positionA.Y - 1 : _positionA.Y)
        : IsWallRightOf(_positionA.X >= _positionB.X ? _positionA.X - 1 : _positionA.X, _positionA.Y);

    bool IsWallBelow(int x, int y) => IsInsideBoard(x, y) && boardState.HorizontalWalls[x, y];

    bool IsWallRightOf(int x, int y) => IsInsideBoard(x, y) && boardState.VerticalWalls[x, y];
}

/// <summary>
/// The squares, by index, to which a tile may move from its own: straight on and to both sides. Where there is none stands the
/// index behind the last square, which never is open.
/// </summary>
readonly record struct FallTargets(int Straight, int Left, int Right);
