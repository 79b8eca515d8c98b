using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>
/// A level: everything needed to build a board. Play only reads it. In its coordinates, Y points up; boards count rows from the
/// top.
/// </summary>
public partial class Match3Level : SettingsAsset
{
    RectInt3d? bounds;

    public int TurnCount { get; set; } = 10;

    public Match3LevelDifficulty Difficulty { get; set; }

    /// <summary>The level never runs out of moves, and playing it costs no life.</summary>
    public bool InfiniteTurns { get; set; }

    /// <summary>Losing this level never costs the last life.</summary>
    public bool PreventLosingAllLives { get; set; }

    /// <summary>
    /// In easy mode, how many pieces a spawner creates between the matches it arranges. Below 1, the server's setting applies.
    /// </summary>
    public int CustomSpawnsPerAutoMatch { get; set; } = -1;

    /// <summary>The board's seed; 0 for a random one.</summary>
    public int FixedSeed { get; set; }

    /// <summary>The level's colours, with their spawn weights.</summary>
    public AvailableColour[] AvailableColourTiles { get; set; } = DefaultColours();

    /// <summary>Whether random gems on the initial board use the colours above instead of <see cref="InitialSpawnColourTiles"/>.</summary>
    public bool UseAvailableColourAsInitialSpawn { get; set; } = true;

    public AvailableColour[] InitialSpawnColourTiles { get; set; } = DefaultColours();

    /// <summary>Entries may be null.</summary>
    public Goal?[] Goals { get; set; } = [];

    /// <summary>Assist tiles help with the goals in the order listed, instead of a random one.</summary>
    public bool PrioritiseGoals { get; set; }

    public LevelCell[] Cells { get; set; } = [];

    public LevelTile[] Tiles { get; set; } = [];

    public LevelWall[] Walls { get; set; } = [];

    /// <summary>Squares whose tiles are never shuffled, nor replaced by boosters.</summary>
    public Int2[] PreventShufflePositions { get; set; } = [];

    /// <summary>Entries may be null.</summary>
    public Spawner?[] Spawners { get; set; } = [];

    public LevelSection[] Sections { get; set; } = [];

    /// <summary>
    /// The bounding box of all entries, with an exclusive maximum. After changing entries, call <see cref="RecalculateBounds"/>.
    /// </summary>
    public RectInt3d Bounds
    {
        get
        {
            if (bounds is null) RecalculateBounds();
            return bounds!.Value;
        }
    }

    public void RecalculateBounds()
    {
        if (Tiles is null || Cells is not { Length: > 0 })
        {
            bounds = default(RectInt3d);
            return;
        }
        var min = Cells[0].Position;
        var max = min;
        foreach (var tile in Tiles) Include(new Int3(tile.Position, min.Z));
        foreach (var cell in Cells) Include(cell.Position);
        foreach (var wall in Walls ?? []) Include(new Int3(wall.Position, 0));
        bounds = new RectInt3d(min, max + new Int3(1, 1, 1));

        void Include(Int3 place)
        {
            min = new Int3(Math.Min(min.X, place.X), Math.Min(min.Y, place.Y), Math.Min(min.Z, place.Z));
            max = new Int3(Math.Max(max.X, place.X), Math.Max(max.Y, place.Y), Math.Max(max.Z, place.Z));
        }
    }

    static AvailableColour[] DefaultColours() =>
    [
        new() { Colour = TileColour.Red, AmountAvailable = 1 },
        new() { Colour = TileColour.Green, AmountAvailable = 1 },
        new() { Colour = TileColour.Blue, AmountAvailable = 1 },
    ];

    /// <summary>All tile entries, with positions relative to the lower left corner of the bounds.</summary>
    public IEnumerable<LevelTile> AllTilePositions()
    {
        var min = Bounds.Min;
        foreach (var tile in Tiles ?? [])
            yield return new LevelTile { Position = tile.Position - min.XY, Tile = tile.Tile, Parameters = tile.Parameters };
    }

    /// <summary>The same, in the order in which a board is filled: highest factory priority first.</summary>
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

    /// <summary>Converts a position in the level to one on the board, whose rows count from the top.</summary>
    public Int2 LevelToBoardPos(Int2 levelPos) => new(levelPos.X - Bounds.Min.X, Bounds.Size.Y - 1 - (levelPos.Y - Bounds.Min.Y));

    /// <summary>The lowest column and the lowest row that contain a cell, not necessarily the same cell.</summary>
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

    /// <summary>The properties of the level that a board needs during play.</summary>
    public LevelProperties GetLevelProperties() =>
        new(Name, AvailableColourTiles, UseAvailableColourAsInitialSpawn ? AvailableColourTiles : InitialSpawnColourTiles,
            CustomSpawnsPerAutoMatch, PrioritiseGoals);

    /// <summary>A copy that shares everything but the spawners, which keep state during play.</summary>
    public Match3Level Clone()
    {
        var copy = new Match3Level { Name = Name };
        copy.CopyFrom(this);
        copy.Spawners = Array.ConvertAll(Spawners ?? [], spawner => spawner?.Clone());
        return copy;
    }

    private protected void CopyFrom(Match3Level source)
    {
        bounds = source.bounds;
        TurnCount = source.TurnCount;
        Difficulty = source.Difficulty;
        InfiniteTurns = source.InfiniteTurns;
        PreventLosingAllLives = source.PreventLosingAllLives;
        CustomSpawnsPerAutoMatch = source.CustomSpawnsPerAutoMatch;
        FixedSeed = source.FixedSeed;
        AvailableColourTiles = source.AvailableColourTiles;
        UseAvailableColourAsInitialSpawn = source.UseAvailableColourAsInitialSpawn;
        InitialSpawnColourTiles = source.InitialSpawnColourTiles;
        Goals = source.Goals;
        PrioritiseGoals = source.PrioritiseGoals;
        Cells = source.Cells;
        Tiles = source.Tiles;
        Walls = source.Walls;
        PreventShufflePositions = source.PreventShufflePositions;
        Spawners = source.Spawners;
        Sections = source.Sections;
    }

    /// <summary>A hash of the level's pieces, colours, goals and spawners, but not of its moves and walls.</summary>
    public int LayoutHash
    {
        get
        {
            int hash = 17;
            foreach (var tile in AllTiles()) hash = Fold(hash, TextHash.Of(tile.Tile.OrNull()?.Name), tile.Position.GetHashCode());
            foreach (var cell in AllCells()) hash = Fold(hash, TextHash.Of(cell.Cell.OrNull()?.Name), cell.Position.GetHashCode());
            foreach (var colour in AvailableColourTiles) hash = Fold(hash, (int)colour.Colour, HashOf(colour.AmountAvailable));
            if (UseAvailableColourAsInitialSpawn)
                foreach (var colour in InitialSpawnColourTiles) hash = Fold(hash, (int)colour.Colour, HashOf(colour.AmountAvailable));
            foreach (var goal in Goals)
                if (goal != null) hash = hash * 31 + goal.SettingsHash;
            foreach (var spawner in Spawners)
                if (spawner is not null) hash = hash * 31 + spawner.SettingsHash;
            return hash;
        }
    }

    static int Fold(int hash, int first, int second) => (hash * 31 + first) * 31 + second;

    static int HashOf(float amount) => amount == 0 ? 0 : BitConverter.SingleToInt32Bits(amount);

    /// <summary>One of a level's colours, with its spawn weight.</summary>
    public struct AvailableColour
    {
        /// <summary>
        /// Weights are usually about 1. A colour that far outweighs the others keeps matching as it falls, and the board never
        /// comes to rest.
        /// </summary>
        public const float Heaviest = 10;

        public TileColour Colour;
        public float AmountAvailable;

        public static bool IsWeight(float amount) => amount is >= 0 and <= Heaviest;
    }

    /// <summary>What created a piece.</summary>
    public enum CreationSource
    {
        Unknown = 0,
        Spawner = 1,
        Match = 2,
    }

    /// <summary>What tile and cell entries of a level have in common.</summary>
    public interface ILevelTileCell
    {
        BaseFactory? Factory { get; set; }

        /// <summary>Placement parameters separated by "/"; null if there are none.</summary>
        string? ParameterString { get; set; }

        /// <summary>A placement parameter, converted by the entry's archetype.</summary>
        T GetParameter<T>(int index);
    }

    /// <summary>A cell in a level: its factory, position, layer and parameters.</summary>
    public struct LevelCell : ILevelTileCell
    {
        public Int3 Position;
        public CellFactory? Cell;
        public string? Parameters;
        public CreationSource CreationSource;

        BaseFactory? ILevelTileCell.Factory { readonly get => Cell; set => Cell = (CellFactory?)value; }

        string? ILevelTileCell.ParameterString { readonly get => Parameters; set => Parameters = value; }

        public readonly T GetParameter<T>(int index) =>
            Cell!.CellArchetype.GetParameter<T>(index, PlacementParameters.At(Parameters, index, Cell));

        public override readonly string ToString() => $"{Cell?.Name} - ({Position.X}, {Position.Y}, {Position.Z})";
    }

    /// <summary>A tile in a level: its factory, position and parameters.</summary>
    public struct LevelTile : ILevelTileCell
    {
        public Int2 Position;
        public TileFactory? Tile;
        public string? Parameters;
        public CreationSource CreationSource;

        BaseFactory? ILevelTileCell.Factory { readonly get => Tile; set => Tile = (TileFactory?)value; }

        string? ILevelTileCell.ParameterString { readonly get => Parameters; set => Parameters = value; }

        public readonly T GetParameter<T>(int index)
        {
            // Throws for the empty entry of a tile created during play.
            string value = PlacementParameters.At(Parameters, index, Tile);
            return Tile!.TileArchetype.GetParameter<T>(index, value);
        }

        public override readonly string ToString() => $"{Tile?.Name} - ({Position.X}, {Position.Y})";
    }

    /// <summary>A wall on one side of a square.</summary>
    public struct LevelWall
    {
        public Int2 Position;
        public bool Horizontal;
    }

    /// <summary>A level's stated difficulty.</summary>
    public enum Match3LevelDifficulty
    {
        unset = 0,
        normal = 1,
        hard = 2,
        superHard = 3,
    }
}
