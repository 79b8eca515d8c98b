namespace Veyra.Match3;

/// <summary>A square over which fog comes and goes.</summary>
public class BrainFog_Cell(ICellArchetype _archetype, Int3 _position, Int2 _size, Direction _gravity, int _health,
    Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, _size, _gravity, _health, _levelCell)
{
    /// <summary>Moves since the fog was last cleared.</summary>
    public int ClearedCounter;

    public bool FogActive;

    /// <summary>The tile in the fog, if any.</summary>
    public Tile? LockedTile;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy _copy)
    {
        base.OnBoardCopied(_copy);
        LockedTile = _copy.Of(LockedTile);
    }
}

/// <summary>
/// Fog: its tile does nothing at all, and the other cells of the square take no damage. Matches beside it and any hit clear
/// it, but after a few moves it comes back.
/// </summary>
public class BrainFog_CellArchetype : CellArchetype<BrainFog_Cell>
{
    public const int ReviveFogAfterTurns = 4;

    protected override void OnCellSpawned(BrainFog_Cell _cell, Tile? _tile, BoardState _boardState)
    {
        if (_tile is null)
        {
            _cell.DestroyCell(_boardState);
            return;
        }
        Cover(_cell, _tile, _boardState);
        _cell.FogActive = true;
    }

    protected override void OnCellMatched(BrainFog_Cell _cell, Tile? _tile, TileMatch _match, BoardState _boardState) =>
        ClearBrainFog(_cell, true, _boardState);

    protected override void OnCellMatchedAdjacent(BrainFog_Cell _cell, Tile? _tile, BoardState _boardState) =>
        ClearBrainFog(_cell, false, _boardState);

    protected override void OnCellDamaged(BrainFog_Cell _cell, Tile? _tile, BoardState _boardState)
    {
        _cell.ResetHealth();
        ClearBrainFog(_cell, true, _boardState);
    }

    protected override void OnCellRestAfterMove(BrainFog_Cell _cell, BoardState _boardState)
    {
        if (_cell.FogActive || ++_cell.ClearedCounter < ReviveFogAfterTurns || RestingTileOn(_cell, _boardState) is not { } tile) return;
        Cover(_cell, tile, _boardState);
        _cell.FogActive = true;
    }

    protected override void OnCellRest(BrainFog_Cell _cell, BoardState _boardState)
    {
        if (_cell.LockedTile is { } held && held.Position != _cell.Position.XY)
        {
            TileRelease.AfterDelay(held, Free, _boardState);
            _cell.LockedTile = null;
        }
        if (_cell.FogActive && RestingTileOn(_cell, _boardState) is { } tile) Cover(_cell, tile, _boardState);
    }

    /// <param name="clearCounter">Starts the count to its return anew, even when there is no fog now.</param>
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
    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new BrainFog_Cell(CellArchetype, _position, Size, Gravity, StartingHealth, _entry);
}
