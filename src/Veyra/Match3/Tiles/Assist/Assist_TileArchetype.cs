using Larkspur.Events;

namespace Veyra.Match3;

/// <summary>Assist tiles: the third match or hit makes one strike up to three squares that help the player, and leave.</summary>
public partial class Assist_TileArchetype : ReactingTileArchetype<Assist_Tile>
{
    const int RequiredFillAmount = 3;

    protected override void React(Assist_Tile _tile, BoardState _boardState)
    {
        if (_tile.Frozen) return;
        _tile.RunAnimation(new(AnimationType.AssistTileIncremented, _tile), null, _boardState);
        if (_boardState.IsWatched) EventManager.Fire("AssistGoalCollected", this);
        if (++_tile.FillAmount != RequiredFillAmount) return;

        var targets = ChooseTargets(_tile, _boardState).ConvertAll(position => new HomingTarget(position, _boardState.Tiles[position]));
        _boardState.MarkedHomingPositions.AddRange(targets);
        _boardState.MakeAfter(new(AnimationType.AssistTileTrigger, _tile), new AssistFiring(_tile, targets));
    }
}
