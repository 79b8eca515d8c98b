using Larkspur.Events;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Baskets: each hit, and each matched tile along their sides, takes out one collectable. The last takes the basket along.</summary>
public class CollectionBasket_TileArchetype : ReactingTileArchetype<CollectionBasket_Tile>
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
            if (_tile.IsBeside(matched.Position)) React(_tile, _boardState);
    }

    protected override void React(CollectionBasket_Tile _tile, BoardState _boardState)
    {
        if (_tile.CollectablesRemaining > 0)
        {
            _tile.CollectablesRemaining--;
            _tile.RunAnimation(new(AnimationType.TileCollected, _tile), null, _boardState);
            _boardState.CollectGoalTile(_tile);
            _tile.AnnounceCleared(_boardState);
            if (_boardState.IsWatched) EventManager.Fire("CollectionBasketTileInitialised", this);
            if (_tile.CollectablesRemaining > 0) return;
            _tile.DestroyTile(_boardState);
        }
        if (_boardState.IsWatched) EventManager.Fire("CollectionBasketTileDestroyed", this);
    }
}
