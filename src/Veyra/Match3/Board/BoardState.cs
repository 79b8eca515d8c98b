using Larkspur.Utilities;

namespace Veyra.Match3;

// Start with BoardState.Tick.cs, which runs everything in order.
//
// Tiles and cells hold the state of individual pieces. The rules of each kind are in its archetype (folders Tiles, Cells, Bombs);
// the folder Archetypes lists the hooks that the board calls. Levels place pieces by naming the factories that create them.
//
// Most of a board is at rest most of the time. TileGrid keeps track of the tiles that aren't, so a tick costs only as much as
// happens in it.
//
// Rules know nothing about graphics. They ask the board's IBoardView to show something, and continue when that has finished. On the
// view of a copied board everything finishes at once, so hints, look-ahead and rewards follow exactly the same rules. On screen,
// BoardUI (folder Presenter) ticks the board and passes its requests to the views of the pieces (folder Views).

/// <summary>
/// The entire state of one board: its pieces, the ticks so far, the random streams, and the events that pieces raise. It has no
/// view and no clock of its own. Only one thread may use it at a time.
/// </summary>
public sealed partial class BoardState
{
    /// <summary>The size of every section of a level, border included.</summary>
    public static readonly Int2 SectionSize = new(14, 11);

    public readonly CellGrid Cells;
    public readonly TileGrid Tiles;

    /// <summary>A wall between a square and the one below it.</summary>
    public readonly Grid<bool> HorizontalWalls;

    /// <summary>A wall between a square and the one to its right.</summary>
    public readonly Grid<bool> VerticalWalls;

    /// <summary>The board's own copies, highest priority first.</summary>
    public readonly ISpawner[] Spawners;

    public readonly LevelSection[] LevelSections;

    /// <summary>The section in play. A level without sections gets a default one.</summary>
    public LevelSection ActiveSection { get; private set; }

    public readonly Goal[] Goals;

    /// <summary>Shared with every copy.</summary>
    public readonly LevelProperties LevelProperties;

    public readonly BoardStatePositioning Positioning;
    public readonly BoardStateMoves Moves;
    public readonly BoardStateMatches Matches;
    public readonly BoardStateSpawning Spawning;
    public readonly BoardStateAnimation Animation;
    public readonly BoardStateCustomData CustomData;

    /// <summary>Pass it to a new board to build the same one again.</summary>
    public readonly uint Seed;

    public RandomStream Random;

    /// <summary>Used only by spawners.</summary>
    public RandomStream SpawnerRandom;

    /// <summary>Ticks run so far.</summary>
    public uint TickCount { get; private set; }

    /// <summary>Set while a rainbow bomb's effect runs.</summary>
    public bool RainbowBombActive;

    /// <summary>Coins that pieces have added to the level's reward.</summary>
    public int ExtraCash;

    /// <summary>A move was made; the turn hooks run when the board next rests.</summary>
    public bool QueueOnTurnCallbacks;

    /// <summary>The bonus at the end of the level has begun.</summary>
    public bool EORActive { get; private set; }

    /// <summary>Targets reserved by whatever flies towards them; the board rests only when there are none.</summary>
    /// <remarks>Two flights to one target reserve it twice.</remarks>
    public readonly List<HomingTarget> MarkedHomingPositions = [];

    /// <summary>Whether this is a copy, used only for simulation.</summary>
    public bool IsCopy { get; }

    /// <summary>Whether pieces may fire events and sound cues: only for the board in play, and on the main thread.</summary>
    public bool FiresEvents => !IsCopy && ThreadUtilities.IsEngineMainThread;

    /// <summary>The same, but only while the view shows animations.</summary>
    public bool IsWatched => FiresEvents && Animation.BoardView.AnimationsEnabled;

    /// <summary>A new board.</summary>
    /// <param name="preventShufflePositions">Squares whose tiles a shuffle leaves alone.</param>
    /// <param name="seed">0 chooses a random one.</param>
    public BoardState(CellGrid cells, Grid<Tile?> tiles, Grid<bool> horizontalWalls, Grid<bool> verticalWalls,
        LevelSection[] levelSections, IEnumerable<Int2> preventShufflePositions, IEnumerable<ISpawner> spawners, Goal[] goals,
        LevelProperties levelProperties, IBoardView boardView, uint seed)
    {
        if (cells.Width != tiles.Width || cells.Height != tiles.Height)
            throw new ArgumentException("Width and height of tile / cell arrays must match");
        Cells = cells;
        Tiles = new(tiles);
        HorizontalWalls = horizontalWalls;
        VerticalWalls = verticalWalls;
        LevelSections = levelSections;
        Goals = goals;
        Spawners = [.. spawners.OrderByDescending(spawner => spawner.Priority).Select(spawner => spawner.Clone())];
        LevelProperties = levelProperties;
        Positioning = new(this);
        Moves = new(this, preventShufflePositions);
        Matches = new(this);
        Spawning = new(this);
        Animation = new(this, boardView);
        CustomData = new();
        ActiveSection = LevelSections.Length > 0 ? LevelSections[0] : MakeDefaultSection();
        Seed = seed != 0 ? seed : (uint)Chance.Range(1, int.MaxValue);
        Random = new(Seed);
        SpawnerRandom = new(Seed + 1);
        RegisterArchetypesOnBoard();
    }

    /// <summary>Every tile, column by column. A tile that covers several squares is returned once for each.</summary>
    public IEnumerable<Tile> AllTiles
    {
        get
        {
            foreach (var tile in Tiles.Items)
                if (tile is not null) yield return tile;
        }
    }

    /// <summary>Every cell, column by column and on each square from the lowest layer up.</summary>
    public IEnumerable<Cell> AllCells
    {
        get
        {
            foreach (var cell in Cells.Items)
                if (cell is not null) yield return cell;
        }
    }

    /// <summary>Every square, with or without a cell, column by column.</summary>
    public IEnumerable<Int2> AllPositions
    {
        get
        {
            for (int x = 0; x < Tiles.Width; x++)
                for (int y = 0; y < Tiles.Height; y++)
                    yield return new(x, y);
        }
    }

    /// <summary>A hash of everything on the board, the same in every run.</summary>
    public int LayoutHashCode
    {
        get
        {
            int hash = 17;
            foreach (var cell in Cells.Items)
                if (cell is not null) hash = hash * 31 + cell.LayoutHash;
            foreach (var tile in Tiles.Items)
                if (tile is not null) hash = hash * 31 + tile.LayoutHash;
            return hash;
        }
    }

    /// <summary>Whether any goal still needs the tile. Rules that remove or replace tiles choose among the others.</summary>
    public bool TileRequired(Tile tile)
    {
        foreach (var goal in Goals)
            if (goal.TileRequired(tile)) return true;
        return false;
    }

    public bool HomingPositionReserved(Int2 position)
    {
        foreach (var target in MarkedHomingPositions)
            if (target.TargetPos == position) return true;
        return false;
    }

    /// <summary>Releases one reservation. Others may be equal to it, so they are compared by reference.</summary>
    /// <returns>Whether it was still reserved.</returns>
    public bool ReleaseHomingTarget(HomingTarget target)
    {
        int index = MarkedHomingPositions.FindIndex(reserved => ReferenceEquals(reserved, target));
        if (index >= 0) MarkedHomingPositions.RemoveAt(index);
        return index >= 0;
    }

    /// <summary>The colour at a rank, 0 being the most common; null if there are fewer colours.</summary>
    /// <remarks>Of equally common colours, the one found first ranks higher.</remarks>
    public TileColour? GetPopularBoardColour(int popularityIndex, Predicate<StandardColour_Tile>? tilePredicate = null)
    {
        var counts = new List<(TileColour Colour, int Count)>();
        foreach (var tile in Tiles.Items)
        {
            if (tile is not StandardColour_Tile gem || tilePredicate?.Invoke(gem) == false) continue;
            int known = counts.FindIndex(entry => entry.Colour == gem.Colour);
            if (known < 0) counts.Add((gem.Colour, 1));
            else counts[known] = (gem.Colour, counts[known].Count + 1);
        }
        if ((uint)popularityIndex >= (uint)counts.Count) return null;
        return counts.OrderByDescending(entry => entry.Count).ElementAt(popularityIndex).Colour;
    }

    public bool IsLastSection => LevelSections.Length == 0 || ActiveSection == LevelSections[^1];

    public void SetNextSectionActive()
    {
        if (!IsLastSection) ActiveSection = LevelSections[Array.IndexOf(LevelSections, ActiveSection) + 1];
    }

    // A small enough playing field gets a border: its section begins one square further left or up.
    LevelSection MakeDefaultSection()
    {
        int left = int.MaxValue, top = int.MaxValue, right = int.MinValue, bottom = int.MinValue;
        foreach (var cell in Cells.Items)
        {
            if (cell is null || !cell.AllowTiles) continue;
            left = Math.Min(left, cell.Position.X);
            right = Math.Max(right, cell.Position.X);
            top = Math.Min(top, cell.Position.Y);
            bottom = Math.Max(bottom, cell.Position.Y);
        }
        // If no cell allows tiles, the differences overflow, which gives a border too.
        return new(new(right - left + 2 < SectionSize.X ? -1 : 0, bottom - top + 2 < SectionSize.Y ? -1 : 0));
    }

    /// <summary>The kinds whose board-wide hooks run, in the order in which they were added.</summary>
    readonly List<ICellTileArchetype> uniqueArchetypesOnBoard = [];

    public void RegisterArchetypeOnBoard(ICellTileArchetype archetype)
    {
        // A board has few kinds, and neighbours are often of the same one.
        for (int i = uniqueArchetypesOnBoard.Count - 1; i >= 0; i--)
            if (ReferenceEquals(uniqueArchetypesOnBoard[i], archetype)) return;
        uniqueArchetypesOnBoard.Add(archetype);
    }

    internal void RegisterArchetypesOnBoard()
    {
        uniqueArchetypesOnBoard.Clear();
        ICellTileArchetype? last = null;
        foreach (var tile in Tiles.Items)
            if (tile is not null && tile.TileArchetype != last) RegisterArchetypeOnBoard(last = tile.TileArchetype);
        foreach (var cell in Cells.Items)
            if (cell is not null && cell.CellArchetype != last) RegisterArchetypeOnBoard(last = cell.CellArchetype);
    }
}
