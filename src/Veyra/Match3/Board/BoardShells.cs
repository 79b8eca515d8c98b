namespace Veyra.Match3;

// Stand in for the board's own types until those land. Delete this file then.
#pragma warning disable CS8618, CS9113, CS0649, CS1591

public enum TileState { AtRest, Falling, Matched, Destroyed, Exploding }

public enum CellState { AtRest, Destroyed }

public enum TileMatchType { Box, HorizontalRow, VerticalRow, MultiRow }

public class Tile(ITileArchetype archetype, Int2 position, int health, Int2 size, Match3Level.LevelTile entry)
{
    public readonly ITileArchetype TileArchetype = archetype;
    public Int2 Position = position;
    public TileState State;
    public bool GoalCollectable, Removed;
    public virtual int LayoutHash => 0;
}

public class Cell(ICellArchetype archetype, Int3 position, Int2 size, Direction gravity, int health, Match3Level.LevelCell entry)
{
    public readonly ICellArchetype CellArchetype = archetype;
    public Int3 Position = position;
    public Direction Gravity = gravity;
    public CellState State;
}

public struct TileMatch
{
    public Int2 CreateNewTilePosition;
    public Tile[] Tiles;
    public Tile[][]? Rows;
    public TileMatchType MatchType;
    public readonly bool MatchWillSpawnBooster => Tiles.Length > 3;
    public readonly int LargestRowLength => 0;
}

public sealed class Grid<T>
{
    public T this[Int2 place] => default!;
    public bool Contains(Int2 place) => false;
}

public sealed class CellGrid
{
    public ReadOnlySpan<Cell?> At(Int2 place) => default;
}

public struct BoardRegion
{
    public Int2[]? Points;
    public Int2 Offset;
}

public static class DirectionUtils
{
    public static readonly Direction[] Directions = [];
    public static Int2 GetDirectionVector(Direction direction) => default;
    public static Int2 AddDirection(Int2 origin, Direction direction) => default;
}

public static class TileColourUtils
{
    public static readonly TileColour[] AllColours = [];
}

public class BoardStateSpawning
{
    public void SpawnTile(Tile tile) { }
}

public class BoardState
{
    public Grid<Tile?> Tiles;
    public CellGrid Cells;
    public IEnumerable<Tile> AllTiles => [];
    public IEnumerable<Cell> AllCells => [];
    public RandomStream Random, SpawnerRandom;
    public LevelProperties LevelProperties;
    public BoardStateSpawning Spawning;
    public bool EORActive, FiresEvents;
}

public class LevelSection;

partial class Match3Level
{
    public struct AvailableColour { public TileColour Colour; public float AmountAvailable; }

    public enum CreationSource { Unknown, Spawner, Match }

    public interface ILevelTileCell
    {
        BaseFactory? Factory { get; set; }
        string? ParameterString { get; set; }
        T GetParameter<T>(int index);
    }

    public struct LevelTile
    {
        public Int2 Position;
        public TileFactory? Tile;
        public string? Parameters;
        public CreationSource CreationSource;
    }

    public struct LevelCell
    {
        public Int3 Position;
        public CellFactory? Cell;
        public string? Parameters;
        public CreationSource CreationSource;
    }

    public struct LevelWall { public Int2 Position; public bool Horizontal; }
}
