namespace Veyra.Match3;

public class GravitySwap_TileFactory : Standard_TileFactory
{
    [Authored] internal Direction swapGravityDirection;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new GravitySwap_Tile(swapGravityDirection, TileArchetype, _position, StartingHealth, Size, _levelTile);
}
