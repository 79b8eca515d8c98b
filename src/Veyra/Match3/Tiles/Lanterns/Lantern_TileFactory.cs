namespace Veyra.Match3;

/// <summary>Makes lanterns. A level gives each the number of its group, and says whether it is lit at first.</summary>
public class Lantern_TileFactory : Standard_TileFactory
{
    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new Lantern_Tile(TileArchetype, _position, StartingHealth, Size, _levelTile);
}
