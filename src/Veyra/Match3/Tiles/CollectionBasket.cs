using Larkspur.Events;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>Holds collectables, which adjacent matches release one by one.</summary>
public sealed class CollectionBasket_Tile(ITileArchetype archetype, Int2 position, int health, Int2 size, int collectableCount,
    Match3Level.LevelTile levelTile)
    : Tile(archetype, position, health, size, levelTile)
{
    public int CollectablesRemaining = collectableCount;

    public override int LayoutHash => base.LayoutHash * 31 + CollectablesRemaining;

    /// <summary>Whether a square touches one of the basket's sides.</summary>
    public bool IsBeside(Int2 position)
    {
        // How far the square is outside the basket, which extends right and up.
        int across = Math.Max(Position.X - position.X, position.X - (Position.X + Size.X - 1));
        int down = Math.Max(Position.Y - Size.Y + 1 - position.Y, position.Y - Position.Y);
        return Math.Max(across, 0) + Math.Max(down, 0) == 1;
    }
}

/// <summary>
/// Baskets: each hit, and each matched tile along their sides, releases one collectable. The last one destroys the basket.
/// </summary>
public class CollectionBasket_TileArchetype : ReactingTileArchetype<CollectionBasket_Tile>
{
    public override bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory,
        out ContributionType contributionType, Match3Level level, Match3Level.ILevelTileCell tile)
    {
        contribution = ValidateFactory<CollectionBasket_TileFactory>(factory).CollectableCount;
        goalType = typeof(CollectTiles_Goal);
        contributionType = ContributionType.Standard;
        return true;
    }

    /// <summary>One collectable for every matched tile along its sides.</summary>
    protected override void OnTileMatchedAdjacent(CollectionBasket_Tile tile, Tile matchedTile, TileMatch match, BoardState boardState)
    {
        foreach (var matched in match.Tiles)
            if (tile.IsBeside(matched.Position)) React(tile, boardState);
    }

    protected override void React(CollectionBasket_Tile tile, BoardState boardState)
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

public class CollectionBasket_TileFactory : Standard_TileFactory
{
    [Authored] internal int collectableCount = 8;

    public int CollectableCount => collectableCount;

    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile levelTile) =>
        new CollectionBasket_Tile(TileArchetype, position, StartingHealth, Size, collectableCount, levelTile);
}
