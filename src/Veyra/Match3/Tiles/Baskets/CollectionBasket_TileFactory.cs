namespace Veyra.Match3;

public class CollectionBasket_TileFactory : Standard_TileFactory
{
    [Authored] internal int collectableCount = 8;

    public int CollectableCount => collectableCount;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new CollectionBasket_Tile(TileArchetype, _position, StartingHealth, Size, collectableCount, _levelTile);
}
