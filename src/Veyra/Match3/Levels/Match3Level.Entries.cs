namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>All tile entries, in places counted from the lower left corner of the bounds.</summary>
    public IEnumerable<LevelTile> AllTilePositions()
    {
        var min = Bounds.Min;
        foreach (var tile in Tiles ?? [])
            yield return new LevelTile { Position = tile.Position - min.XY, Tile = tile.Tile, Parameters = tile.Parameters };
    }

    /// <summary>The same in the order in which a board is filled: by the priority of their factories, highest first.</summary>
    public IEnumerable<LevelTile> AllTiles() => AllTilePositions().OrderByDescending(tile => tile.Tile.OrNull()?.Priority ?? 0);

    public IEnumerable<LevelCell> AllCells()
    {
        var min = Bounds.Min;
        foreach (var cell in Cells ?? [])
            yield return new LevelCell { Position = cell.Position - min, Cell = cell.Cell, Parameters = cell.Parameters };
    }

    public IEnumerable<LevelWall> AllWalls()
    {
        var min = Bounds.Min;
        foreach (var wall in Walls ?? [])
            yield return new LevelWall { Position = wall.Position - min.XY, Horizontal = wall.Horizontal };
    }

    /// <summary>Turns a place of the level into one of the board, whose rows are counted from the top.</summary>
    public Int2 LevelToBoardPos(Int2 _levelPos) => new(_levelPos.X - Bounds.Min.X, Bounds.Size.Y - 1 - (_levelPos.Y - Bounds.Min.Y));

    /// <summary>The smallest column and the smallest row that hold a cell, each for itself.</summary>
    public Int2 MinCellPosition()
    {
        int x = int.MaxValue, y = int.MaxValue;
        foreach (var cell in AllCells())
        {
            x = Math.Min(x, cell.Position.X);
            y = Math.Min(y, cell.Position.Y);
        }
        return new Int2(x, y);
    }
}
