using System.Runtime.CompilerServices;

namespace Veyra.Match3;

/// <summary>Knows where tiles may stand and where they fall, and moves those that fall one step a tick.</summary>
public sealed partial class BoardStatePositioning
{
    readonly BoardState boardState;
    readonly TileGrid tiles;
    readonly CellGrid cells;
    readonly int width, height, cellLayers;

    public BoardStatePositioning(BoardState _boardState)
    {
        boardState = _boardState;
        tiles = _boardState.Tiles;
        cells = _boardState.Cells;
        width = tiles.Width;
        height = tiles.Height;
        cellLayers = cells.Layers;
        hasNonStandardGravity = HasNonStandardGravity();
    }

    /// <summary>For a copied board, whose tiles fall as those of its source.</summary>
    internal BoardStatePositioning(BoardState _boardState, BoardStatePositioning _source)
    {
        boardState = _boardState;
        tiles = _boardState.Tiles;
        cells = _boardState.Cells;
        width = _source.width;
        height = _source.height;
        cellLayers = _source.cellLayers;
        hasNonStandardGravity = _source.hasNonStandardGravity;
        passCount = _source.passCount;
        // Nobody writes to them. Whoever needs others makes them anew.
        cachedCells = _source.cachedCells;
        fallTargets = _source.fallTargets;
    }

    public int Width => width;

    public int Height => height;

    public bool IsInsideBoard(Int2 _point) => IsInsideBoard(_point.X, _point.Y);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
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
    public bool IsInPlay(Int2 _position)
    {
        var corner = boardState.ActiveSection.Position;
        if (corner != cornerOfPlay)
        {
            cornerOfPlay = corner;
            GetActiveSectionBounds(false, out firstInPlay, out lastInPlay);
        }
        return IsInsideBoard(_position) && MatchAnalyzer.IsInsideBounds(_position, firstInPlay, lastInPlay);
    }

    /// <summary>The bounds last asked for, and the corner of their section.</summary>
    Int2 firstInPlay, lastInPlay, cornerOfPlay = new(int.MinValue, int.MinValue);

    public bool IsInsideActiveSection(Int2 _position, bool _includeBorder)
    {
        if (!IsInsideBoard(_position)) return false;
        GetActiveSectionBounds(_includeBorder, out var min, out var max);
        return MatchAnalyzer.IsInsideBounds(_position, min, max);
    }

    /// <summary>The lowest cell of a square that fits.</summary>
    /// <param name="_mustHoldTiles">Only a cell on which tiles stand.</param>
    /// <param name="_allowFallTiles">Then also one through which they fall.</param>
    public Cell? GetCellAtPosition(Int2 _position, bool _mustHoldTiles = false, bool _allowFallTiles = false)
    {
        if (!IsInsideBoard(_position)) return null;
        foreach (var cell in cells.At(_position))
        {
            if (cell is null) continue;
            if (!_mustHoldTiles || cell.AllowTiles || (_allowFallTiles && cell.AllowFall)) return cell;
        }
        return null;
    }

    /// <summary>The lowest cell of a square; null for the one behind the last.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    Cell? GetLowestCell(int square)
    {
        if (square == NoSquare) return null;
        for (int i = square * cellLayers; i < (square + 1) * cellLayers; i++)
            if (cells.Items[i] is { } cell) return cell;
        return null;
    }

    /// <summary>The index behind the last square. Nothing is there, and nothing enters it.</summary>
    int NoSquare => tiles.Items.Length;

    /// <summary>The index of a square in sweep order.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    int SquareOf(Int2 position) => IsInsideBoard(position.X, position.Y) ? position.X * height + position.Y : NoSquare;

    public bool CellCanAcceptTile(Int2 _position) => GetCellAtPosition(_position, true) is not null;

    public bool CellExistsAtPosition(Int2 _position) => GetCellAtPosition(_position) is not null;

    public bool AnyCellHasTag(Int2 _position, CellTag _tag) => AnyCellHasTag(_position, _tag, out _);

    public bool AnyCellHasTag(Int2 _position, CellTag _tag, out Cell? _cell)
    {
        _cell = null;
        if (!IsInsideBoard(_position)) return false;
        foreach (var cell in cells.At(_position))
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
        foreach (var cell in cells.Items)
            if (cell is not null && cell.Gravity != Direction.Down) return true;
        return false;
    }

    /// <summary>Where tiles on this square fall; null where none stand.</summary>
    public Direction? GetCellGravityAtPosition(Int2 _position)
    {
        ref readonly var cell = ref GetCachedCellAtPosition(_position);
        return cell.AllowTiles ? cell.Gravity : null;
    }

    /// <summary>The square against gravity.</summary>
    public Int2 GetNegativeTileFallDownPosition(Int2 _position) => GetCellGravityAtPosition(_position) is { } gravity
        ? _position - DirectionUtils.GetDirectionVector(gravity)
        : _position;

    ref readonly CachedCellData GetCachedCellAtPosition(Int2 position)
    {
        if (cachedCells.Length == 0) ConstructCellCache();
        return ref cachedCells[SquareOf(position)];
    }

    FallTargets GetFallTargets(Int2 position)
    {
        if (cachedCells.Length == 0) ConstructCellCache();
        return fallTargets[SquareOf(position)];
    }

    void ConstructCellCache()
    {
        // Behind the last square stands one that nothing enters.
        var cached = new CachedCellData[width * height + 1];
        for (int i = 0; i < cells.Items.Length; i++)
        {
            if (cells.Items[i] is not { } cell) continue;
            ref var square = ref cached[i / cellLayers];
            // The lowest layer that lets tiles stand or fall decides.
            if (square.AllowTiles || square.AllowFall || !(cell.AllowTiles || cell.AllowFall)) continue;
            square = new()
            {
                AllowTiles = cell.AllowTiles,
                AllowFall = cell.AllowFall,
                FallPosition = cell.CellArchetype.GetFallPosition(cell, boardState),
                Gravity = cell.Gravity,
            };
        }
        cachedCells = cached;
        fallTargets = new FallTargets[cached.Length];
        fallTargets[NoSquare] = new(NoSquare, NoSquare, NoSquare);
        for (int i = 0; i < NoSquare; i++)
        {
            var position = tiles.PlaceOf(i);
            int straight = cached[i].AllowTiles || cached[i].AllowFall ? SquareOf(cached[i].FallPosition) : NoSquare;
            if (!cached[straight].AllowTiles && !cached[straight].AllowFall) straight = NoSquare;
            fallTargets[i] = new(straight, SquareOf(GetFallDownLeftPosition(position)), SquareOf(GetFallDownRightPosition(position)));
        }
    }

    int SquareOf(Int2? position) => position is { } place ? SquareOf(place) : NoSquare;

    bool HasNonStandardGravity()
    {
        foreach (var cell in cells.Items)
        {
            if (cell is null || !(cell.AllowTiles || cell.AllowFall)) continue;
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
/// index behind the last square.
/// </summary>
readonly record struct FallTargets(int Straight, int Left, int Right);
