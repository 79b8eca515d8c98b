using Larkspur.Events;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Holds collectables that matches beside it take out one by one.</summary>
public sealed class CollectionBasket_Tile(ITileArchetype _archetype, Int2 _position, int _health, Int2 _size, int _collectableCount,
    Match3Level.LevelTile _levelTile)
    : Tile(_archetype, _position, _health, _size, _levelTile)
{
    public int CollectablesRemaining = _collectableCount;

    public override int LayoutHash => base.LayoutHash * 31 + CollectablesRemaining;

    /// <summary>Whether a square lies at one of the basket's sides.</summary>
    public bool IsBeside(Int2 _position)
    {
        // How far the square lies outside the basket, which reaches to the right and upwards.
        int across = Math.Max(Position.X - _position.X, _position.X - (Position.X + Size.X - 1));
        int down = Math.Max(Position.Y - Size.Y + 1 - _position.Y, _position.Y - Position.Y);
        return Math.Max(across, 0) + Math.Max(down, 0) == 1;
    }
}

/// <summary>
/// Baskets: each hit, and each matched tile along their sides, takes out one collectable. The last takes the basket along.
/// </summary>
public class CollectionBasket_TileArchetype : ReactingTileArchetype<CollectionBasket_Tile>
{
    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory,
        out ContributionType _contributionType, Match3Level _level, Match3Level.ILevelTileCell _tile)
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

public class CollectionBasket_TileFactory : Standard_TileFactory
{
    [Authored] internal int collectableCount = 8;

    public int CollectableCount => collectableCount;

    public override Tile CreateTile(Int2 _position, BoardState _boardState, Match3Level.LevelTile _levelTile) =>
        new CollectionBasket_Tile(TileArchetype, _position, StartingHealth, Size, collectableCount, _levelTile);
}
