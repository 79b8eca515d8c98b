namespace Veyra.Match3;

/// <summary>Makes coloured gems.</summary>
public class StandardColour_TileFactory : TileFactory
{
    [Authored] internal TileColour colour;

    public TileColour Colour => colour;

    public override int StartingHealth => 1;

    public override TileColour? ColourOfPiece => colour == TileColour.Wildcard ? null : colour;

    public override Task<BaseFactory> InColour(TileColour _colour, FactoryLibrary _library) => _library.GetColourTileFactory(_colour);

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _entry) =>
        new StandardColour_Tile(TileArchetype, _position, StartingHealth, colour, _entry);
}
