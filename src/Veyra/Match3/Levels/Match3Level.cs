using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>
/// A level: everything from which a board is built. Play only reads it. Its entries have places of their own, in which Y
/// grows upwards; boards count rows from the top.
/// </summary>
public partial class Match3Level : SettingsAsset
{
    RectInt3d? bounds;

    public int TurnCount { get; set; } = 10;

    public Match3LevelDifficulty Difficulty { get; set; }

    /// <summary>The level never runs out of moves, and playing it costs no life.</summary>
    public bool InfiniteTurns { get; set; }

    /// <summary>The last life is never taken for this level.</summary>
    public bool PreventLosingAllLives { get; set; }

    /// <summary>In easy mode, how many pieces a spawner makes between two matches it brings about. Below 1 the server's setting applies.</summary>
    public int CustomSpawnsPerAutoMatch { get; set; } = -1;

    /// <summary>The board's seed; 0 lets chance choose one.</summary>
    public int FixedSeed { get; set; }

    /// <summary>The colours of the level, with their weights among those that spawn.</summary>
    public AvailableColour[] AvailableColourTiles { get; set; } = DefaultColours();

    /// <summary>Whether random gems of the first board have the colours above, and not <see cref="InitialSpawnColourTiles"/>.</summary>
    public bool UseAvailableColourAsInitialSpawn { get; set; } = true;

    public AvailableColour[] InitialSpawnColourTiles { get; set; } = DefaultColours();

    /// <summary>Entries may be missing.</summary>
    public Goal?[] Goals { get; set; } = [];

    /// <summary>Assist tiles weigh all goals alike.</summary>
    public bool PrioritiseGoals { get; set; }

    public LevelCell[] Cells { get; set; } = [];

    public LevelTile[] Tiles { get; set; } = [];

    public LevelWall[] Walls { get; set; } = [];

    /// <summary>Squares whose tiles no shuffle moves and no booster replaces.</summary>
    public Int2[] PreventShufflePositions { get; set; } = [];

    /// <summary>Entries may be missing.</summary>
    public Spawner?[] Spawners { get; set; } = [];

    public LevelSection[] Sections { get; set; } = [];

    /// <summary>
    /// The box around all entries; its maximum is just outside. Whoever changes entries after this was first read calls
    /// <see cref="RecalculateBounds"/>.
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
}
