namespace Veyra.Match3;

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
