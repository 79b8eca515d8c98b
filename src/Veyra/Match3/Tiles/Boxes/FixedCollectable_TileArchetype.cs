using Larkspur.Events;
using Veyra.Events;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>A source of collectables that never runs dry: every match beside it and every hit gives one.</summary>
public class FixedCollectable_TileArchetype : TileArchetype<Tile>
{
    /// <summary>What a level may expect of it at least.</summary>
    const int CollectablesExpected = 10;

    public override bool HasSharedGoalDistance => true;

    public override bool GetGoalContribution(out int _contribution, out Type? _goalType, ref BaseFactory _factory, out ContributionType _contributionType,
        Match3Level _level, Match3Level.ILevelTileCell _tile)
    {
        _contribution = CollectablesExpected;
        _goalType = typeof(CollectTiles_Goal);
        _contributionType = ContributionType.Infinite;
        return true;
    }

    protected override void OnTileMatchedAdjacent(Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) => CollectTile(_tile, _boardState);

    protected override void OnTileDamaged(Tile _tile, int _amount, BoardState _boardState)
    {
        _tile.ResetHealth();
        CollectTile(_tile, _boardState);
    }

    protected override int GetTileGoalDistance(Tile _tile, BoardState _boardState, int _currentRequiredCount) => _currentRequiredCount;

    void CollectTile(Tile tile, BoardState boardState)
    {
        if (boardState.FiresEvents) EventManager.Fire(this, new TileCollectedEvent());
        tile.RunAnimation(new(AnimationType.TileCollected, tile), null, boardState);
        boardState.CollectGoalTile(tile);
    }
}
