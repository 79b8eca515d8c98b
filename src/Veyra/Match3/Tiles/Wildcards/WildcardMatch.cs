namespace Veyra.Match3;

/// <summary>Lets the tiles of a wildcard's match go, so that the board takes it.</summary>
sealed class WildcardMatch(Tile?[] tiles) : PendingChange
{
    const TileHold Waiting = TileHold.Frozen | TileHold.Invincible | TileHold.Unmatchable;

    public static WildcardMatch Begin(Tile[] tiles)
    {
        foreach (var tile in tiles) tile.Hold(Waiting);
        return new(tiles);
    }

    public override void Make(BoardState _boardState)
    {
        foreach (var tile in tiles) tile?.Release(Waiting);
    }

    public override PendingChange CopyFor(BoardCopy _copy) => new WildcardMatch(Array.ConvertAll(tiles, tile => _copy.Of(tile)));
}
