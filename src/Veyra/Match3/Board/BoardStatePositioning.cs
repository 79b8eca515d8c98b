using System.Runtime.CompilerServices;

namespace Veyra.Match3;

/// <summary>Knows where tiles may be and where they fall, and moves falling tiles one step per tick.</summary>
public sealed partial class BoardStatePositioning
{
    readonly BoardState boardState;
    readonly TileGrid tiles;
    readonly CellGrid cells;
    readonly int width, height, cellLayers;

    public BoardStatePositioning(BoardState boardState)
    {
        this.boardState = boardState;
        tiles = boardState.Tiles;
        cells = boardState.Cells;
        width = tiles.Width;
        height = tiles.Height;
        cellLayers = cells.Layers;
        hasNonStandardGravity = HasNonStandardGravity();
    }

    /// <summary>For a copied board, whose tiles fall like those of its source.</summary>
    internal BoardStatePositioning(BoardState boardState, BoardStatePositioning source)
    {
        this.boardState = boardState;
        tiles = boardState.Tiles;
        cells = boardState.Cells;
        width = source.width;
        height = source.height;
        cellLayers = source.cellLayers;
        hasNonStandardGravity = source.hasNonStandardGravity;
        passCount = source.passCount;
        // Never modified, only replaced, so copies can share them.
        cachedCells = source.cachedCells;
        fallTargets = source.fallTargets;
    }

    public int Width => width;

    public int Height => height;

    public bool IsInsideBoard(Int2 point) => IsInsideBoard(point.X, point.Y);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    bool IsInsideBoard(int x, int y) => (uint)x < (uint)width && (uint)y < (uint)height;

    /// <summary>The corners of the section in play, both inclusive. Leaving out the border moves only <paramref name="min"/>.</summary>
    public void GetActiveSectionBounds(bool includeBorder, out Int2 min, out Int2 max)
    {
        var corner = boardState.ActiveSection.Position;
        int border = includeBorder ? 0 : 1;
        min = new(Math.Clamp(corner.X + border, 0, width), Math.Clamp(corner.Y + border, 0, height));
        max = new(Math.Clamp(corner.X + BoardState.SectionSize.X - 1, 0, width),
            Math.Clamp(corner.Y + BoardState.SectionSize.Y - 1, 0, height));
    }

    /// <summary>In the section in play, but not on its border. Only there are tiles matched, swapped and damaged.</summary>
    public bool IsInPlay(Int2 position)
    {
        var corner = boardState.ActiveSection.Position;
        if (corner != cornerOfPlay)
        {
            cornerOfPlay = corner;
            GetActiveSectionBounds(false, out firstInPlay, out lastInPlay);
        }
        return IsInsideBoard(position) && MatchAnalyzer.IsInsideBounds(position, firstInPlay, lastInPlay);
    }

    /// <summary>The last bounds computed, and the corner of their section.</summary>
    Int2 firstInPlay, lastInPlay, cornerOfPlay = new(int.MinValue, int.MinValue);

    public bool IsInsideActiveSection(Int2 position, bool includeBorder)
    {
        if (!IsInsideBoard(position)) return false;
        GetActiveSectionBounds(includeBorder, out var min, out var max);
        return MatchAnalyzer.IsInsideBounds(position, min, max);
    }

    /// <summary>The lowest cell of a square that matches.</summary>
    /// <param name="mustHoldTiles">Only a cell that can hold tiles.</param>
    /// <param name="allowFallTiles">Or one that tiles only fall through.</param>
    public Cell? GetCellAtPosition(Int2 position, bool mustHoldTiles = false, bool allowFallTiles = false)
    {
        if (!IsInsideBoard(position)) return null;
        foreach (var cell in cells.At(position))
        {
            if (cell is null) continue;
            if (!mustHoldTiles || cell.AllowTiles || (allowFallTiles && cell.AllowFall)) return cell;
        }
        return null;
    }

    /// <summary>The lowest cell of a square; null for <see cref="NoSquare"/>.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    Cell? GetLowestCell(int square)
    {
        if (square == NoSquare) return null;
        for (int i = square * cellLayers; i < (square + 1) * cellLayers; i++)
            if (cells.Items[i] is { } cell) return cell;
        return null;
    }

    /// <summary>The index after the last square. It stands for a square that nothing can enter.</summary>
    int NoSquare => tiles.Items.Length;

    /// <summary>The index of a square in sweep order.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    int SquareOf(Int2 position) => IsInsideBoard(position.X, position.Y) ? position.X * height + position.Y : NoSquare;

    public bool CellCanAcceptTile(Int2 position) => GetCellAtPosition(position, true) is not null;

    public bool CellExistsAtPosition(Int2 position) => GetCellAtPosition(position) is not null;

    public bool AnyCellHasTag(Int2 position, CellTag tag) => AnyCellHasTag(position, tag, out _);

    public bool AnyCellHasTag(Int2 position, CellTag tag, out Cell? found)
    {
        found = null;
        if (!IsInsideBoard(position)) return false;
        foreach (var cell in cells.At(position))
        {
            if (cell is null || !cell.CellArchetype.HasTag(tag)) continue;
            found = cell;
            return true;
        }
        return false;
    }

    static readonly CachedCellData[] EmptyCellCache = [];

    /// <summary>One entry per square, in sweep order; empty until needed.</summary>
    CachedCellData[] cachedCells = EmptyCellCache;

    FallTargets[] fallTargets = [];

    /// <summary>Whether to use the general search for tiles that start to fall.</summary>
    bool hasNonStandardGravity;

    /// <summary>From now on tiles may fall in any direction.</summary>
    public void SetNonStandardGravity() => hasNonStandardGravity = true;

    /// <summary>Must be called when a cell's gravity or fall position changes.</summary>
    public void ClearCellCache() => cachedCells = EmptyCellCache;

    /// <summary>Whether the player has to be shown where tiles fall.</summary>
    public bool HasNonStandardGravityCells()
    {
        foreach (var cell in cells.Items)
            if (cell is not null && cell.Gravity != Direction.Down) return true;
        return false;
    }

    /// <summary>Which way tiles on this square fall; null if it can't hold any.</summary>
    public Direction? GetCellGravityAtPosition(Int2 position)
    {
        ref readonly var cell = ref GetCachedCellAtPosition(position);
        return cell.AllowTiles ? cell.Gravity : null;
    }

    /// <summary>The neighbour against gravity.</summary>
    public Int2 GetNegativeTileFallDownPosition(Int2 position) => GetCellGravityAtPosition(position) is { } gravity
        ? position - DirectionUtils.GetDirectionVector(gravity)
        : position;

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
        // The extra entry is for NoSquare.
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

    public bool IsWallAtDirection(Int2 position, Direction direction) => direction switch
    {
        Direction.Up => IsWallBelow(position.X, position.Y - 1),
        Direction.Down => IsWallBelow(position.X, position.Y),
        Direction.Left => IsWallRightOf(position.X - 1, position.Y),
        _ => IsWallRightOf(position.X, position.Y),
    };

    /// <summary>Expects two neighbours.</summary>
    public bool IsWallBetweenPositions(Int2 positionA, Int2 positionB) => positionA.X == positionB.X
        ? IsWallBelow(positionA.X, positionA.Y >= positionB.Y ? positionA.Y - 1 : positionA.Y)
        : IsWallRightOf(positionA.X >= positionB.X ? positionA.X - 1 : positionA.X, positionA.Y);

    bool IsWallBelow(int x, int y) => IsInsideBoard(x, y) && boardState.HorizontalWalls[x, y];

    bool IsWallRightOf(int x, int y) => IsInsideBoard(x, y) && boardState.VerticalWalls[x, y];
}

/// <summary>
/// The indexes of the squares to which a tile may fall: straight on and to both sides. The index after the last square stands for
/// none.
/// </summary>
readonly record struct FallTargets(int Straight, int Left, int Right);
