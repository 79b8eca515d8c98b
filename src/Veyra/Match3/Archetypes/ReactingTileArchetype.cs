using Larkspur.Events;

namespace Veyra.Match3;

/// <summary>
/// Kinds that answer each match beside them and each hit in a way of their own. Neither destroys them: they leave only by their
/// own rule.
/// </summary>
public abstract class ReactingTileArchetype<TileType> : TileArchetype<TileType> where TileType : Tile
{
    protected abstract void React(TileType _tile, BoardState _boardState);

    // It sounds like a hit.
    protected override void OnTileMatchedAdjacent(TileType _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState)
    {
        if (_boardState.FiresEvents && OnDamagedEvent.Length > 0) EventManager.Fire(OnDamagedEvent, _tile);
        React(_tile, _boardState);
    }

    // The health is back before the hit asks whether any is left.
    protected override void OnTileDamaged(TileType _tile, int _amount, BoardState _boardState)
    {
        _tile.ResetHealth();
        React(_tile, _boardState);
    }
}
