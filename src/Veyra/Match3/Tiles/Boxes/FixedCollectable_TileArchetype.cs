using Larkspur.Events;
using Veyra.Events;
using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>A source of collectables that never runs dry: every match beside it and every hit gives one.</summary>
public class FixedCollectable_TileArchetype : ReactingTileArchetype<Tile>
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

    protected override int GetTileGoalDistance(Tile _tile, BoardState _boardState, int _currentRequiredCount) => _currentRequiredCount;

    protected override void React(Tile _tile, BoardState _boardState)
    {
        if (_boardState.FiresEvents) EventManager.Fire(this, new TileCollectedEvent());
        _tile.RunAnimation(new(AnimationType.TileCollected, _tile), null, _boardState);
        _boardState.CollectGoalTile(_tile);
    }
}
