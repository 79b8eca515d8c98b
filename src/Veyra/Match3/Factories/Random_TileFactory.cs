namespace Veyra.Match3;

/// <summary>Lets one of its factories make each tile, by the platform's random source and not by the board's seed.</summary>
public class Random_TileFactory : TileFactory
{
    [Authored] internal List<TileFactory?>? tileFactories;

    public override int StartingHealth => 1;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _entry)
    {
        if (tileFactories == null) throw new InvalidOperationException("Tile factories are null");
        if (tileFactories.Count == 0) throw new InvalidOperationException($"{this} has no tile factories to choose from.");
        var factory = tileFactories[Chance.Range(0, tileFactories.Count)].OrNull();
        return (factory ?? throw new InvalidOperationException("Tile factories has a null entry")).CreateTile(_position, _boardState, _entry);
    }
}
