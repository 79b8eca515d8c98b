namespace Veyra.Match3;

/// <summary>Makes tiles of one kind.</summary>
public abstract class TileFactory : BaseFactory, ITileFactory
{
    [Authored] internal BaseTileArchetype? tileArchetype;

    /// <summary>A board is filled in descending order of this.</summary>
    [Authored] internal int priority;

    public ITileArchetype TileArchetype
    {
        get => tileArchetype.OrNull() ?? throw new InvalidOperationException($"Tile Archetype has not been set on tile factory ({this})");
        set => tileArchetype = (BaseTileArchetype)value;
    }

    public bool HasTileArchetype => tileArchetype != null;

    public int Priority => priority;

    public override ICellTileArchetype Archetype => TileArchetype;

    public abstract int StartingHealth { get; }

    /// <summary>A new tile, not yet on the board.</summary>
    /// <param name="entry">The level's entry; an empty one for tiles made during play.</param>
    public abstract Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile entry);
}
