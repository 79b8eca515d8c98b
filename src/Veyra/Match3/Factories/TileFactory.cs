namespace Veyra.Match3;

/// <summary>Makes tiles of one kind.</summary>
public abstract class TileFactory : BaseFactory, ITileFactory
{
    [Authored] internal BaseTileArchetype? tileArchetype;

    /// <summary>Boards are filled in descending order of priority.</summary>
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

    /// <summary>The colour, which changes when the level's colours do; null for pieces without one.</summary>
    public virtual TileColour? ColourOfPiece => null;

    /// <summary>The factory of the same piece in another colour.</summary>
    public virtual Task<BaseFactory> InColour(TileColour colour, FactoryLibrary library) => Task.FromResult<BaseFactory>(this);

    /// <summary>A new tile, not yet on the board.</summary>
    /// <param name="entry">The level's entry; an empty one for tiles made during play.</param>
    public abstract Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile entry);
}

/// <summary>Marks objects that make tiles.</summary>
public interface ITileFactory;

/// <summary>Makes plain tiles of any size and health.</summary>
public class Standard_TileFactory : TileFactory, ISizableFactory
{
    [Authored] internal Int2 size = Int2.One;
    [Authored] internal int startingHealth = 1;

    public Int2 Size => size;

    public override int StartingHealth => startingHealth;

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile entry) =>
        new(TileArchetype, position, startingHealth, size, entry);
}

/// <summary>Makes plain tiles that are set off with a tap.</summary>
public class Tappable_TileFactory : TileFactory
{
    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile entry) =>
        new TappableTile(TileArchetype, position, StartingHealth, entry);
}

/// <summary>Makes coloured gems.</summary>
public class StandardColour_TileFactory : TileFactory
{
    [Authored] internal TileColour colour;

    public TileColour Colour => colour;

    public override int StartingHealth => 1;

    public override TileColour? ColourOfPiece => colour == TileColour.Wildcard ? null : colour;

    public override Task<BaseFactory> InColour(TileColour colour, FactoryLibrary library) => library.GetColourTileFactory(colour);

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile entry) =>
        new StandardColour_Tile(TileArchetype, position, StartingHealth, colour, entry);
}
