namespace Veyra.Match3;

public class MixingPot_TileFactory : Standard_TileFactory
{
    [Authored] internal TileColour spawnColour;

    public TileColour SpawnColour => spawnColour;

    public override TileColour? ColourOfPiece => spawnColour;

    public override Task<BaseFactory> InColour(TileColour _colour, FactoryLibrary _library) => _library.GetMixingPotColourTileFactory(_colour);

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new MixingPot_Tile(spawnColour, TileArchetype, _position, StartingHealth, Size, _levelTile);
}
