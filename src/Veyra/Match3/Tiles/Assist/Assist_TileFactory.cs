namespace Veyra.Match3;

public class Assist_TileFactory : Standard_TileFactory
{
    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new Assist_Tile(TileArchetype, _position, StartingHealth, Size, _levelTile);
}
