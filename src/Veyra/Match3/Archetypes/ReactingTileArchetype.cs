using Larkspur.Events;

namespace Veyra.Match3;

/// <summary>
/// Kinds that react to each adjacent match and each hit in their own way. Neither destroys them: they leave only by their own rule.
/// </summary>
public abstract class ReactingTileArchetype<TileType> : TileArchetype<TileType> where TileType : Tile
{
    protected abstract void React(TileType tile, BoardState boardState);

    // Plays the same sound as a hit.
    protected override void OnTileMatchedAdjacent(TileType tile, Tile matchedTile, TileMatch match, BoardState boardState)
    {
        if (boardState.FiresEvents && OnDamagedEvent.Length > 0) EventManager.Fire(OnDamagedEvent, tile);
        React(tile, boardState);
    }

    // Restores the health before the hit checks whether any is left.
    protected override void OnTileDamaged(TileType tile, int amount, BoardState boardState)
    {
        tile.ResetHealth();
        React(tile, boardState);
    }
}
