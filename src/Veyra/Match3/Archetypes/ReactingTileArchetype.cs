using Larkspur.Events;

namespace Veyra.Match3;

/// <summary>
/// Kinds that answer each match beside them and each hit in a way of their own. Neither destroys them: they leave only by their
/// own rule.
/// </summary>
public abstract class ReactingTileArchetype<TileType> : TileArchetype<TileType> where TileType : Tile
{
    protected abstract void React(TileType tile, BoardState boardState);

    // It sounds like a hit.
    protected override void OnTileMatchedAdjacent(TileType tile, Tile matchedTile, TileMatch match, BoardState boardState)
    {
        if (boardState.FiresEvents && OnDamagedEvent.Length > 0) EventManager.Fire(OnDamagedEvent, tile);
        React(tile, boardState);
    }

    // The health is back before the hit asks whether any is left.
    protected override void OnTileDamaged(TileType tile, int amount, BoardState boardState)
    {
        tile.ResetHealth();
        React(tile, boardState);
    }
}
