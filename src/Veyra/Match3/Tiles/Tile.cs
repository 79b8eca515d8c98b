using CreationSource = Veyra.Match3.Match3Level.CreationSource;

namespace Veyra.Match3;

/// <summary>
/// A movable piece. It holds only its own state; the rules of its kind stand in its archetype. Kinds that keep more derive
/// from it.
/// </summary>
public partial class Tile
{
    public readonly ITileArchetype TileArchetype;

    /// <summary>Its square; of a larger tile the lowest on the left.</summary>
    public Int2 Position;

    /// <summary>Squares covered: to the right, and upwards on the board.</summary>
    public Int2 Size;

    public TileState State;
    public int Health;

    /// <summary>The view shows the new tile in its place, instead of letting it drop in.</summary>
    public bool PreventFallSpawn;

    public bool PreventSwap;

    /// <summary>Counts for goals. What holds a tile prisoner clears it for that time.</summary>
    public bool GoalCollectable = true;

    /// <summary>Taken off the board for good.</summary>
    public bool Removed;

    /// <summary>The tick in which it was destroyed. It leaves the board in a later one.</summary>
    public uint DestroyedTick;

    /// <summary>The cell it has claimed as the end of its fall; that cell's <see cref="Cell.ExtendedFallTile"/> is this tile.</summary>
    public Cell? ExtendedFallCell;

    public uint TileId;
    public CreationSource CreationSource;

    /// <summary>One text for each parameter that its factory declares.</summary>
    public string[] TileParameters;

    /// <summary>Which of the board's sweeps concern it.</summary>
    internal readonly PieceHooks Hooks;

    static uint tileIdCounter;

    public Tile(ITileArchetype _archetype, Int2 _position, int _health, Int2 _size, Match3Level.LevelTile _levelTile)
    {
        TileArchetype = _archetype;
        Hooks = ArchetypeHooks.Of(_archetype);
        Position = _position;
        Health = _health;
        Size = _size;
        TileId = GenerateTileId();
        CreationSource = _levelTile.CreationSource;
        TileParameters = PlacementParameters.Read(_levelTile.Tile, _levelTile.Parameters);
    }

    /// <summary>Falls when its kind does and nothing holds it.</summary>
    public virtual bool CanFall => TileArchetype.CanFall && !Frozen;

    /// <summary>Nothing holds it. Whether its kind swaps at all is asked of the archetype.</summary>
    public bool CanSwap => !Frozen && !PreventSwap;

    /// <summary>The next id of this run. Boards on several threads make tiles at the same time.</summary>
    public static uint GenerateTileId() => Interlocked.Increment(ref tileIdCounter);

    [ProgramLoad]
    static void Init() => tileIdCounter = 0;

    /// <summary>Marks it as gone. The board calls this when it takes the tile off.</summary>
    public void Remove()
    {
        Removed = true;
        if (State != TileState.Matched) State = TileState.Destroyed;
    }

    public void ResetHealth() => Health = 1;

    public void ResetState() => State = TileState.AtRest;

    public bool IsAdjacent(Tile _other) => IsAdjacent(_other.Position);

    public bool IsAdjacent(Int2 _position) => Math.Abs(Position.X - _position.X) + Math.Abs(Position.Y - _position.Y) == 1;

    /// <summary>A placement parameter as a typed value, read by its kind.</summary>
    public T GetParameter<T>(int _index) => (uint)_index < (uint)TileParameters.Length
        ? TileArchetype.GetParameter<T>(_index, TileParameters[_index])
        : throw new ArgumentOutOfRangeException(nameof(_index), "Parameter index out of bounds!");

    public override string ToString() => $"{GetType().Name} ({Position.X}, {Position.Y})";
}
