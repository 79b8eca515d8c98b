namespace Veyra.Match3;

/// <summary>Makes cells of one kind.</summary>
public abstract class CellFactory : BaseFactory
{
    [Authored] internal BaseCellArchetype? cellArchetype;

    /// <summary>The layer on which drawn levels put the cell. On 0 it replaces the ground.</summary>
    [Authored] internal int layer;

    public ICellArchetype CellArchetype
    {
        get => cellArchetype.OrNull() ?? throw new InvalidOperationException($"Cell Archetype has not been set on cell factory ({this})");
        set => cellArchetype = (BaseCellArchetype)value;
    }

    public int Layer => layer;

    public override ICellTileArchetype Archetype => CellArchetype;

    /// <summary>A new cell, not yet on the board.</summary>
    /// <param name="position">Column, row and layer.</param>
    public abstract Cell CreateCell(Int3 position, Match3Level.LevelCell entry);
}

/// <summary>Marks objects that make cells.</summary>
public interface ICellFactory;

/// <summary>Makes plain cells, and is the base of most factories of special ones.</summary>
public class Standard_CellFactory : CellFactory, ISizableFactory
{
    [Authored] internal Int2 size = Int2.One;

    /// <summary>Which way tiles on the cell fall.</summary>
    [Authored] internal Direction gravity = Direction.Down;

    [Authored] internal int startingHealth = 1;

    public Int2 Size => size;

    public Direction Gravity => gravity;

    public int StartingHealth => startingHealth;

    public override Cell CreateCell(Int3 position, Match3Level.LevelCell entry) =>
        new(CellArchetype, position, size, gravity, startingHealth, entry);
}
