using Larkspur.Events;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

public class CollectionBasket_TileArchetype : TileArchetype<CollectionBasket_Tile>
{
    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory, out ContributionType _contributionType,
        Match3Level _level, Match3Level.ILevelTileCell _tile)
    {
        _contribution = ValidateFactory<CollectionBasket_TileFactory>(_factory).CollectableCount;
        _goalType = typeof(CollectTiles_Goal);
        _contributionType = ContributionType.Standard;
        return true;
    }

    /// <summary>One collectable for every matched tile along its sides.</summary>
    protected override void OnTileMatchedAdjacent(CollectionBasket_Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState)
    {
        foreach (var matched in _match.Tiles)
            if (_tile.IsBeside(matched.Position)) CollectCollectable(_tile, _boardState);
    }

    protected override void OnTileDamaged(CollectionBasket_Tile _tile, int _amount, BoardState _boardState)
    {
        _tile.ResetHealth();
        CollectCollectable(_tile, _boardState);
    }

    void CollectCollectable(CollectionBasket_Tile tile, BoardState boardState)
    {
        if (tile.CollectablesRemaining > 0)
        {
            tile.CollectablesRemaining--;
            tile.RunAnimation(new(AnimationType.TileCollected, tile), null, boardState);
            boardState.CollectGoalTile(tile);
            tile.AnnounceCleared(boardState);
            if (boardState.IsWatched) EventManager.Fire("CollectionBasketTileInitialised", this);
            if (tile.CollectablesRemaining > 0) return;
            tile.DestroyTile(boardState);
        }
        if (boardState.IsWatched) EventManager.Fire("CollectionBasketTileDestroyed", this);
    }
}
