namespace Veyra.Match3;

/// <summary>A blocker that takes all chains connected with it along when it goes.</summary>
public class Chain_TileArchetype : TileArchetype<Tile>
{
    protected override void OnTileMatchedAdjacent(Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) => _tile.Damage(1, _boardState);

    // Each neighbour that goes takes its own along.
    protected override void OnTileDestroyed(Tile _tile, BoardState _boardState)
    {
        foreach (var step in DirectionUtils.DirectionVectors)
        {
            var position = _tile.Position + step;
            if (!_boardState.Positioning.IsInPlay(position)) continue;
            if (_boardState.Tiles[position] is { TileArchetype: Chain_TileArchetype } neighbour) neighbour.DestroyTile(_boardState);
        }
    }
}
