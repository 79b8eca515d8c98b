namespace Veyra.Match3;

/// <summary>A square over which fog comes and goes.</summary>
public class BrainFog_Cell(ICellArchetype archetype, Int3 position, Int2 size, Direction gravity, int health,
    Match3Level.LevelCell levelCell)
    : Cell(archetype, position, size, gravity, health, levelCell)
{
    /// <summary>Moves since the fog was last cleared.</summary>
    public int ClearedCounter;

    public bool FogActive;

    /// <summary>The tile in the fog, if any.</summary>
    public Tile? LockedTile;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy copy)
    {
        base.OnBoardCopied(copy);
        LockedTile = copy.Of(LockedTile);
    }
}

/// <summary>
/// Fog: the tile in it is inactive, and the square's other cells take no damage. Adjacent matches and any hit clear it, but it
/// returns after a few moves.
/// </summary>
public class BrainFog_CellArchetype : CellArchetype<BrainFog_Cell>
{
    public const int ReviveFogAfterTurns = 4;

    protected override void OnCellSpawned(BrainFog_Cell cell, Tile? tile, BoardState boardState)
    {
        if (tile is null)
        {
            cell.DestroyCell(boardState);
            return;
        }
        Cover(cell, tile, boardState);
        cell.FogActive = true;
    }

    protected override void OnCellMatched(BrainFog_Cell cell, Tile? tile, TileMatch match, BoardState boardState) =>
        ClearBrainFog(cell, true, boardState);

    protected override void OnCellMatchedAdjacent(BrainFog_Cell cell, Tile? tile, BoardState boardState) =>
        ClearBrainFog(cell, false, boardState);

    protected override void OnCellDamaged(BrainFog_Cell cell, Tile? tile, BoardState boardState)
    {
        cell.ResetHealth();
        ClearBrainFog(cell, true, boardState);
    }

    protected override void OnCellRestAfterMove(BrainFog_Cell cell, BoardState boardState)
    {
        if (cell.FogActive || ++cell.ClearedCounter < ReviveFogAfterTurns || RestingTileOn(cell, boardState) is not { } tile) return;
        Cover(cell, tile, boardState);
        cell.FogActive = true;
    }

    protected override void OnCellRest(BrainFog_Cell cell, BoardState boardState)
    {
        if (cell.LockedTile is { } held && held.Position != cell.Position.XY)
        {
            TileRelease.AfterDelay(held, Free, boardState);
            cell.LockedTile = null;
        }
        if (cell.FogActive && RestingTileOn(cell, boardState) is { } tile) Cover(cell, tile, boardState);
    }

    /// <param name="clearCounter">Whether to restart the count to its return even when there is no fog now.</param>
    static void ClearBrainFog(BrainFog_Cell cell, bool clearCounter, BoardState boardState)
    {
        if (clearCounter || cell.FogActive) cell.ClearedCounter = 0;
        if (!cell.FogActive) return;
        cell.FogActive = false;
        if (cell.LockedTile is { } held) TileRelease.AfterDelay(held, Free, boardState);
        cell.LockedTile = null;
        ShieldOthers(cell, false, boardState);
    }

    static void Cover(BrainFog_Cell cell, Tile tile, BoardState boardState)
    {
        cell.LockedTile = tile;
        tile.Invincible = tile.Frozen = true;
        tile.CanMatch = false;
        ShieldOthers(cell, true, boardState);
    }

    static readonly Action<Tile> Free = static tile =>
    {
        tile.Invincible = tile.Frozen = false;
        tile.CanMatch = true;
    };

    static void ShieldOthers(BrainFog_Cell fog, bool shielded, BoardState boardState)
    {
        foreach (var cell in boardState.Cells.At(fog.Position.XY))
            if (cell is not null && cell != fog) cell.Invincible = shielded;
    }

    static Tile? RestingTileOn(BrainFog_Cell cell, BoardState boardState) =>
        boardState.Tiles[cell.Position.XY] is { State: TileState.AtRest, Removed: false } tile ? tile : null;
}

/// <summary>Makes squares with fog.</summary>
public class BrainFog_CellFactory : Standard_CellFactory
{
    public override Cell CreateCell(Int3 position, Match3Level.LevelCell entry) =>
        new BrainFog_Cell(CellArchetype, position, Size, Gravity, StartingHealth, entry);
}
