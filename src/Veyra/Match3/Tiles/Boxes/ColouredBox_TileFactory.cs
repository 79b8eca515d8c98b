namespace Veyra.Match3;

public class ColouredBox_TileFactory : Standard_TileFactory
{
    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new ColouredBox_Tile(TileArchetype, _position, StartingHealth, Size, _levelTile);
}
