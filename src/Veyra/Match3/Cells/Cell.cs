namespace Veyra.Match3;

/// <summary>
/// A piece of the ground: a square with its gravity, or what lies under or over the tile there. A square holds one for each
/// layer. Kinds that keep more state derive from it.
/// </summary>
public partial class Cell
{
    public readonly ICellArchetype CellArchetype;

    /// <summary>Column, row and layer; of a larger cell the lowest square on the left.</summary>
    public Int3 Position;

    /// <summary>Squares covered on its layer: to the right, and upwards on the board.</summary>
    public Int2 Size;

    /// <summary>Where tiles fall from here. Changes through <see cref="SetGravity"/>.</summary>
    public Direction Gravity;

    public CellState State { get; private set; }

    public int Health;

    /// <summary>Takes no damage.</summary>
    public bool Invincible;

    /// <summary>Taken off the board for good.</summary>
    public bool Removed;

    /// <summary>The falling tile that has claimed this cell as the end of its fall.</summary>
    public Tile? ExtendedFallTile;

    /// <summary>One text for each parameter that its factory declares.</summary>
    public string[] CellParameters;

    /// <summary>Which of the board's sweeps concern it.</summary>
    internal readonly PieceHooks Hooks;

    public Cell(ICellArchetype _archetype, Int3 _position, Int2 _size, Direction _gravity, int _health, Match3Level.LevelCell _levelCell)
    {
        CellArchetype = _archetype;
        Hooks = ArchetypeHooks.Of(_archetype);
        Position = _position;
        Size = _size;
        Gravity = _gravity;
        Health = _health;
        CellParameters = PlacementParameters.Read(_levelCell.Cell, _levelCell.Parameters);
    }

    public void ResetHealth() => Health = 1;

    /// <summary>Marks it as gone. The board calls this when it takes the cell off.</summary>
    public void Remove() => Removed = true;

    public void SetGravity(Direction _newGravity, BoardState _boardState)
    {
        if (Gravity == _newGravity) return;
        Gravity = _newGravity;
        _boardState.Positioning.ClearCellCache();
    }

    public bool IsClaimedByTile(Tile? _ignoredTile) => ExtendedFallTile is not null && ExtendedFallTile != _ignoredTile;

    /// <summary>A placement parameter as a typed value, read by its kind.</summary>
    public T GetParameter<T>(int _index) => (uint)_index < (uint)CellParameters.Length
        ? CellArchetype.GetParameter<T>(_index, CellParameters[_index])
        : throw new ArgumentOutOfRangeException(nameof(_index), "Parameter index out of bounds!");

    public override string ToString() => $"{GetType().Name} ({Position.X}, {Position.Y})";
}
