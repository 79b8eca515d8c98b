namespace Veyra.Match3;

/// <summary>Makes plain tiles of any size and health.</summary>
public class Standard_TileFactory : TileFactory, ISizableFactory
{
    [Authored] internal Int2 size = Int2.One;
    [Authored] internal int startingHealth = 1;

    public Int2 Size => size;

    public override int StartingHealth => startingHealth;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _entry) =>
        new(TileArchetype, _position, startingHealth, size, _entry);
}
