namespace Veyra.Match3;

/// <summary>Ice around a tile, which it follows.</summary>
public class Ice_Cell(
    ICellArchetype archetype, Int3 position, Int2 size, Direction gravity, int health, Match3Level.LevelCell levelCell)
    : Cell(archetype, position, size, gravity, health, levelCell)
{
    /// <summary>The tile it holds, if any.</summary>
    public Tile? FrozenTile;

    /// <inheritdoc/>
    protected internal override void OnBoardCopied(BoardCopy copy)
    {
        base.OnBoardCopied(copy);
        FrozenTile = copy.Of(FrozenTile);
    }
}

/// <summary>
/// Ice: its tile falls and matches, but can't be swapped, damaged or collected. Matching the tile breaks the ice. It has a layer of
/// its own, because it moves with the tile.
/// </summary>
public class Ice_CellArchetype : CellArchetype<Ice_Cell>
{
    public const int IceCellLayer = 1;

    public override void OnBoardTick(BoardState boardState) => FollowTiles(boardState);

    /// <summary>Belts may have moved tiles, which may match before the next tick ends.</summary>
    public override void OnBoardRestAfterMove(BoardState boardState) => FollowTiles(boardState);

    protected override void OnCellSpawned(Ice_Cell cell, Tile? tile, BoardState boardState)
    {
        if (tile is null) cell.DestroyCell(boardState);
        else Hold(cell, tile);
    }

    protected override void OnCellMatched(Ice_Cell cell, Tile? tile, TileMatch match, BoardState boardState) => cell.Damage(1, boardState);

    protected override void OnCellDestroyed(Ice_Cell cell, Tile? tile, BoardState boardState)
    {
        if (tile is not null) Release(cell, tile);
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
            // Ice whose tile was taken out of it stays behind. It is moved aside, so that it can still be broken.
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
    public override Cell CreateCell(Int3 position, Match3Level.LevelCell entry) =>
        new Ice_Cell(CellArchetype, position, Size, Gravity, StartingHealth, entry);
}
