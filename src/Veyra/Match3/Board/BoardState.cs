using Larkspur.Utilities;

namespace Veyra.Match3;

// Where to begin: BoardState.Tick.cs, in which everything has its turn.
//
// Tiles and cells hold the state of single pieces. What a kind of piece does stands in its archetype (folders Tiles, Cells, Bombs);
// Archetypes lists the moments at which the board asks it. Levels place pieces by naming factories, which make them.
//
// Rules know no pictures. They ask the board's IBoardView to show something, and go on when that has ended. A copy of a
// board has a view on which everything ends at once, so hints, look-ahead and rewards play by the very same rules. On screen,
// BoardUI (folder Presenter) ticks the board and hands its requests to the views of the pieces (folder Views).

/// <summary>
/// The whole state of one board: what lies where, the ticks that have passed, the streams its chance is drawn from, and the
/// events by which pieces report. It has no view and no clock of its own. One thread uses it at a time.
/// </summary>
public sealed partial class BoardState
{
    /// <summary>The frame in which every section of a level is played, border included.</summary>
    public static readonly Int2 SectionSize = new(14, 11);

    public readonly CellGrid Cells;
    public readonly Grid<Tile?> Tiles;

    /// <summary>A wall between a square and the one below it.</summary>
    public readonly Grid<bool> HorizontalWalls;

    /// <summary>A wall between a square and the one to its right.</summary>
    public readonly Grid<bool> VerticalWalls;

    /// <summary>The board's own copies, highest priority first.</summary>
    public readonly ISpawner[] Spawners;

    public readonly LevelSection[] LevelSections;

    /// <summary>The section in play. A level without sections has one made for it.</summary>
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

    /// <summary>Builds the same board again when it is given to a new one.</summary>
    public readonly uint Seed;

    public RandomStream Random;

    /// <summary>Drawn from by spawners alone.</summary>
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

    /// <summary>Whether this is somebody's copy, on which nothing really happens.</summary>
    public bool IsCopy { get; }

    /// <summary>Whether pieces may fire events and sound cues: only for the board in play, and on the main thread.</summary>
    public bool FiresEvents => !IsCopy && ThreadUtilities.IsEngineMainThread;

    /// <summary>The same, and only while the view shows what happens.</summary>
    public bool IsWatched => FiresEvents && Animation.BoardView.AnimationsEnabled;

    /// <summary>A new board.</summary>
    /// <param name="_preventShufflePositions">Squares whose tiles a shuffle leaves alone.</param>
    /// <param name="_seed">0 chooses one.</param>
    public BoardState(CellGrid _cells, Grid<Tile?> _tiles, Grid<bool> _horizontalWalls, Grid<bool> _verticalWalls, LevelSection[] _levelSections,
        IEnumerable<Int2> _preventShufflePositions, IEnumerable<ISpawner> _spawners, Goal[] _goals, LevelProperties _levelProperties,
        IBoardView _boardView, uint _seed)
    {
        if (_cells.Width != _tiles.Width || _cells.Height != _tiles.Height)
            throw new ArgumentException("Width and height of tile / cell arrays must match");
        Cells = _cells;
        Tiles = _tiles;
        HorizontalWalls = _horizontalWalls;
        VerticalWalls = _verticalWalls;
        LevelSections = _levelSections;
        Goals = _goals;
        Spawners = [.. _spawners.OrderByDescending(spawner => spawner.Priority).Select(spawner => spawner.Clone())];
        LevelProperties = _levelProperties;
        Positioning = new(this);
        Moves = new(this, _preventShufflePositions);
        Matches = new(this);
        Spawning = new(this);
        Animation = new(this, _boardView);
        CustomData = new();
        ActiveSection = LevelSections.Length > 0 ? LevelSections[0] : MakeDefaultSection();
        Seed = _seed != 0 ? _seed : (uint)Chance.Range(1, int.MaxValue);
        Random = new(Seed);
        SpawnerRandom = new(Seed + 1);
        RegisterArchetypesOnBoard();
    }
}
