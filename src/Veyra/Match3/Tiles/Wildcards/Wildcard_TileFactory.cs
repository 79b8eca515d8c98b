namespace Veyra.Match3;

/// <summary>Makes gems that take on a colour when they are swapped.</summary>
public class Wildcard_TileFactory : TileFactory
{
    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new StandardColour_Tile(TileArchetype, _position, StartingHealth, TileColour.Wildcard, _levelTile);
}
