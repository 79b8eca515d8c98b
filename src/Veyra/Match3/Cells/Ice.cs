namespace Veyra.Match3;

/// <summary>Ice around a tile, which it follows.</summary>
public class Ice_Cell(
    ICellArchetype _archetype, Int3 _position, Int2 _size, Direction _gravity, int _health, Match3Level.LevelCell _levelCell)
    : Cell(_archetype, _position, _size, _gravity, _health, _levelCell)
{
    /// <summary>The tile it holds, if any.</summary>
    public Tile? FrozenTile;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy _copy)
    {
        base.OnBoardCopied(_copy);
        FrozenTile = _copy.Of(FrozenTile);
    }
}

/// <summary>
/// Ice: its tile falls and matches, but isn't swapped, damaged or collected. Matches of the tile break it. It lies on a layer
/// of its own, because it moves with the tile.
/// </summary>
public class Ice_CellArchetype : CellArchetype<Ice_Cell>
{
    public const int IceCellLayer = 1;

    public override void OnBoardTick(BoardState _boardState) => FollowTiles(_boardState);

    /// <summary>Belts have moved tiles, which may match before the next tick ends.</summary>
    public override void OnBoardRestAfterMove(BoardState _boardState) => FollowTiles(_boardState);

    protected override void OnCellSpawned(Ice_Cell _cell, Tile? _tile, BoardState _boardState)
    {
        if (_tile is null) _cell.DestroyCell(_boardState);
        else Hold(_cell, _tile);
    }

    protected override void OnCellMatched(Ice_Cell _cell, Tile? _tile, TileMatch _match, BoardState _boardState) =>
        _cell.Damage(1, _boardState);

    protected override void OnCellDestroyed(Ice_Cell _cell, Tile? _tile, BoardState _boardState)
    {
        if (_tile is not null) Release(_cell, _tile);
    }

    static void Hold(Ice_Cell ice, Tile tile)
    {
        ice.FrozenTile = tile;
        tile.Invincible = tile.PreventSwap = true;
        tile.GoalCollectable = false;
    }

    static void Release(Ice_Cell ice, Tile tile)
    {
        ice.FrozenTile = null;
        tile.Invincible = tile.PreventSwap = false;
        tile.GoalCollectable = true;
    }

    static void FollowTiles(BoardState boardState)
    {
        if (boardState.Cells.Layers <= IceCellLayer) return;
        // Usually nothing has moved, and then nothing is allocated.
        List<(Ice_Cell Ice, Int3 From)>? moved = null;
        for (int x = 0; x < boardState.Cells.Width; x++)
        {
            for (int y = 0; y < boardState.Cells.Height; y++)
            {
                if (boardState.Cells[x, y, IceCellLayer] is not Ice_Cell { FrozenTile: { } tile } ice || tile.Position == new Int2(x, y))
                    continue;
                (moved ??= []).Add((ice, new Int3(x, y, IceCellLayer)));
            }
        }
        if (moved is not null) Follow(moved, boardState.Cells);
    }

    static void Follow(List<(Ice_Cell Ice, Int3 From)> moved, CellGrid cells)
    {
        foreach (var (_, from) in moved) cells[from] = null;
        List<Cell>? displaced = null;
        foreach (var (ice, _) in moved)
        {
            var place = new Int3(ice.FrozenTile!.Position, IceCellLayer);
            // Ice whose tile was taken out of it stays behind. It gives way, so that it can still be broken.
            if (cells[place] is { } other) (displaced ??= []).Add(other);
            Put(ice, place, cells);
        }
        if (displaced is null) return;
        foreach (var cell in displaced) Put(cell, moved.Find(entry => cells[entry.From] is null).From, cells);
    }

    static void Put(Cell cell, Int3 place, CellGrid cells)
    {
        cell.Position = place;
        cells[place] = cell;
    }
}

/// <summary>Makes ice.</summary>
public class Ice_CellFactory : Standard_CellFactory
{
    public override Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry) =>
        new Ice_Cell(CellArchetype, _position, Size, Gravity, StartingHealth, _entry);
}
