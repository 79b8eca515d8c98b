namespace Veyra.Match3;

/// <summary>Makes plain tiles that are set off with a tap.</summary>
public class Tappable_TileFactory : TileFactory
{
    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _entry) =>
        new TappableTile(TileArchetype, _position, StartingHealth, _entry);
}
