namespace Veyra.Match3;

public sealed partial class BoardStatePositioning
{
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
            fallTargets[i] = new(IndexOf(leadsOn ? cells[i].FallPosition : null), IndexOf(GetFallDownLeftPosition(position)), IndexOf(GetFallDownRightPosition(position)));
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
}
