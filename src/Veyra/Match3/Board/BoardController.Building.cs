namespace Veyra.Match3;

partial class BoardController
{
    /// <summary>Builds the board from the level's entries, whose rows are counted from the bottom.</summary>
    BoardState CreateBoardState(uint seed)
    {
        var bounds = Level.Bounds;
        var size = bounds.Size;
        var cells = new CellGrid(size.X, size.Y, size.Z);
        foreach (var entry in Level.AllCells())
        {
            var position = new Int3(entry.Position.X, size.Y - 1 - entry.Position.Y, entry.Position.Z);
            var cell = (entry.Cell.OrNull() ?? throw MissingFactory("cell", position.XY)).CreateCell(position, entry);
            foreach (var square in Footprint(position.XY, cell.Size, size.XY, entry.Cell!)) cells[square.X, square.Y, position.Z] = cell;
        }

        Grid<bool> horizontalWalls = new(size.X, size.Y), verticalWalls = new(size.X, size.Y);
        foreach (var wall in Level.AllWalls())
        {
            var position = new Int2(wall.Position.X, size.Y - 1 - wall.Position.Y);
            var walls = wall.Horizontal ? horizontalWalls : verticalWalls;
            if (!walls.Contains(position)) throw new InvalidOperationException($"Position {position} is outside range of wall array ({walls.Width}, {walls.Height})");
            walls[position] = true;
        }

        var board = new BoardState(cells, new Grid<Tile?>(size.X, size.Y), horizontalWalls, verticalWalls, CreateSections(),
            Level.PreventShufflePositions.Select(Level.LevelToBoardPos), CreateSpawners(), Goals, Level.GetLevelProperties(), BoardView, seed);
        foreach (var entry in Level.AllTiles())
        {
            var position = new Int2(entry.Position.X, size.Y - 1 - entry.Position.Y);
            var tile = (entry.Tile.OrNull() ?? throw MissingFactory("tile", position)).CreateTile(position, board, entry);
            foreach (var square in Footprint(position, tile.Size, size.XY, entry.Tile!)) board.Tiles[square] = tile;
        }
        return board;
    }

    /// <summary>The spawners feed places of the board; what the level holds stays as it is.</summary>
    IEnumerable<ISpawner> CreateSpawners()
    {
        var min = Level.Bounds.Min;
        foreach (var spawner in Level.Spawners)
        {
            if (spawner is null) continue;
            var moved = spawner.Clone();
            moved.EntryRegionOffset = new Int2(-min.X, min.Y);
            yield return moved;
        }
    }

    LevelSection[] CreateSections()
    {
        var bounds = Level.Bounds;
        var offset = new Int2(-bounds.Min.X, bounds.Max.Y - BoardState.SectionSize.Y);
        // The controller has no copies of missing goals, so their places are left out on both sides.
        Goal[] levelGoals = [.. Level.Goals.Where(goal => goal != null).Select(goal => goal!)];
        return Array.ConvertAll(Level.Sections, section => section.Clone(section.Position + offset, levelGoals, Goals));
    }

    /// <summary>The squares that a piece covers, all of which have to lie on the board.</summary>
    IEnumerable<Int2> Footprint(Int2 position, Int2 size, Int2 boardSize, BaseFactory factory)
    {
        if (position.X + size.X > boardSize.X || position.Y - size.Y + 1 < 0)
            throw new InvalidOperationException($"{factory.Name} at {position} covers {size.X} x {size.Y} squares and reaches beyond the board of level {Level.Name}.");
        return PositionUtilities.GetCoveredSquares(position, size);
    }

    InvalidOperationException MissingFactory(string piece, Int2 position) =>
        new($"The {piece} at {position} of level {Level.Name} has no factory.");
}
