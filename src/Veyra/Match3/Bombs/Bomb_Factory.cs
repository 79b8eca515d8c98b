namespace Veyra.Match3;

/// <summary>Makes bombs of one type.</summary>
public class Bomb_Factory : TileFactory
{
    [Authored] internal BombType bombType;

    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new Bomb_Tile(bombType, TileArchetype, _position, StartingHealth, _levelTile);
}
