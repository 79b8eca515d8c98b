using System.Globalization;
using Larkspur.Events;
using Veyra.Events;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>A box that adds coins to the level's reward.</summary>
public class Box_AddCash_TileArchetype : Box_TileArchetype
{
    [Authored] internal int cashToAdd = 1;

    protected override void OnTileDestroyed(Tile tile, BoardState boardState) => boardState.ExtraCash += cashToAdd;
}

/// <summary>A box damaged by every adjacent match.</summary>
public class Box_TileArchetype : TileArchetype<Tile>
{
    protected override string GetTileCode(Tile tile) =>
        ItemCode + (tile.Health == 0 ? "1*" : tile.Health.ToString(CultureInfo.InvariantCulture));

    protected override void OnTileMatchedAdjacent(Tile tile, Tile matchedTile, TileMatch match, BoardState boardState) =>
        tile.Damage(1, boardState);

    protected override int GetTileGoalDistance(Tile tile, BoardState boardState, int currentRequiredCount) => tile.Health;
}

/// <summary>A blocker that takes all connected chains with it when destroyed.</summary>
public class Chain_TileArchetype : TileArchetype<Tile>
{
    protected override void OnTileMatchedAdjacent(Tile tile, Tile matchedTile, TileMatch match, BoardState boardState) =>
        tile.Damage(1, boardState);

    // Each neighbour then destroys its own neighbours.
    protected override void OnTileDestroyed(Tile tile, BoardState boardState)
    {
        foreach (var step in DirectionUtils.DirectionVectors)
        {
            var position = tile.Position + step;
            if (!boardState.Positioning.IsInPlay(position)) continue;
            if (boardState.Tiles[position] is { TileArchetype: Chain_TileArchetype } neighbour) neighbour.DestroyTile(boardState);
        }
    }
}

/// <summary>A box damaged only by matches of its own colour.</summary>
public sealed class ColouredBox_Tile : Tile
{
    public readonly TileColour BoxColour;

    /// <param name="levelTile">Gives the colour and the health. Neither has a default.</param>
    public ColouredBox_Tile(ITileArchetype archetype, Int2 position, int health, Int2 size, Match3Level.LevelTile levelTile)
        : base(archetype, position, health, size, levelTile)
    {
        BoxColour = levelTile.GetParameter<TileColour>(0);
        Health = levelTile.GetParameter<int>(1);
    }
}

/// <summary>Coloured boxes: like plain ones, but only matches of their own colour count.</summary>
public class ColouredBox_TileArchetype : TileArchetype<ColouredBox_Tile>
{
    /// <summary>A coloured box counts once for each hit it needs.</summary>
    public override bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory,
        out ContributionType contributionType, Match3Level level, Match3Level.ILevelTileCell tile)
    {
        contribution = GetParameter<int>(1, PlacementParameters.At(tile.ParameterString, 1, factory));
        goalType = typeof(CollectTiles_Goal);
        contributionType = ContributionType.Standard;
        return true;
    }

    protected override void OnTileMatchedAdjacent(ColouredBox_Tile tile, Tile matchedTile, TileMatch match, BoardState boardState)
    {
        if (match.MatchColour == tile.BoxColour) tile.Damage(1, boardState);
    }

    protected override int GetTileGoalDistance(ColouredBox_Tile tile, BoardState boardState, int currentRequiredCount) => tile.Health;
}

public class ColouredBox_TileFactory : Standard_TileFactory
{
    public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile levelTile) =>
        new ColouredBox_Tile(TileArchetype, position, StartingHealth, Size, levelTile);
}

/// <summary>An endless source of collectables: every adjacent match and every hit yields one.</summary>
public class FixedCollectable_TileArchetype : ReactingTileArchetype<Tile>
{
    /// <summary>The least that a level can expect from it.</summary>
    const int CollectablesExpected = 10;

    public override bool HasSharedGoalDistance => true;

    public override bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory,
        out ContributionType contributionType, Match3Level level, Match3Level.ILevelTileCell tile)
    {
        contribution = CollectablesExpected;
        goalType = typeof(CollectTiles_Goal);
        contributionType = ContributionType.Infinite;
        return true;
    }

    protected override int GetTileGoalDistance(Tile tile, BoardState boardState, int currentRequiredCount) => currentRequiredCount;

    protected override void React(Tile tile, BoardState boardState)
    {
        if (boardState.FiresEvents) EventManager.Fire(this, new TileCollectedEvent());
        tile.RunAnimation(new(AnimationType.TileCollected, tile), null, boardState);
        boardState.CollectGoalTile(tile);
    }
}
