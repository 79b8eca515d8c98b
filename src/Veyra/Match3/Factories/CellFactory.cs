namespace Veyra.Match3;

/// <summary>Makes cells of one kind.</summary>
public abstract class CellFactory : BaseFactory
{
    [Authored] internal BaseCellArchetype? cellArchetype;

    /// <summary>The layer on which drawn levels put the cell. On 0 it takes the place of the ground.</summary>
    [Authored] internal int layer;

    public ICellArchetype CellArchetype
    {
        get => cellArchetype.OrNull() ?? throw new InvalidOperationException($"Cell Archetype has not been set on cell factory ({this})");
        set => cellArchetype = (BaseCellArchetype)value;
    }

    public int Layer => layer;

    public override ICellTileArchetype Archetype => CellArchetype;

    /// <summary>A new cell, not yet on the board.</summary>
    /// <param name="_position">Column, row and layer.</param>
    public abstract Cell CreateCell(Int3 _position, Match3Level.LevelCell _entry);
}
