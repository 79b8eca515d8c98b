using Larkspur.Events;

namespace Veyra.Match3;

public partial class Assist_TileArchetype : TileArchetype<Assist_Tile>
{
    const int RequiredFillAmount = 3;

    protected override void OnTileMatchedAdjacent(Assist_Tile _tile, Tile _matchedTile, TileMatch _match, BoardState _boardState) =>
        FillAssist(_tile, _boardState);

    protected override void OnTileDamaged(Assist_Tile _tile, int _amount, BoardState _boardState)
    {
        _tile.ResetHealth();
        FillAssist(_tile, _boardState);
    }

    void FillAssist(Assist_Tile tile, BoardState boardState)
    {
        if (tile.Frozen) return;
        tile.RunAnimation(new(AnimationType.AssistTileIncremented, tile), null, boardState);
        if (boardState.IsWatched) EventManager.Fire("AssistGoalCollected", this);
        if (++tile.FillAmount != RequiredFillAmount) return;

        var targets = ChooseTargets(tile, boardState).ConvertAll(position => new HomingTarget(position, boardState.Tiles[position]));
        boardState.MarkedHomingPositions.AddRange(targets);
        boardState.MakeAfter(new(AnimationType.AssistTileTrigger, tile), new AssistFiring(tile, targets));
    }
}
