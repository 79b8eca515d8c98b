using Larkspur.GameFramework;

namespace Veyra.Match3;

// Tiles that count for a goal fly there instead of vanishing.
partial class Sprite_TileViewArchetype<TileType, TileViewType>
{
    protected override Task RunTileAnimation(TileAnimationEvent _event, TileType _tile, TileViewType _tileView, BoardController _boardController, CancellationToken _cancel)
    {
        if (!IsCollected(_event, _tile) || GetGoalTarget(_boardController, _tile, _tileView) is not { } target)
            return base.RunTileAnimation(_event, _tile, _tileView, _boardController, _cancel);
        SpawnGoalIconFlyoutAfterTileTurnedOff(target, _tile, _tileView, _cancel).Forget();
        return Task.CompletedTask;
    }

    protected override void OnTileDamaged(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        if (_tile.Health > 0 && _tile.TileArchetype.CollectGoalWhenDamaged && GetGoalTarget(_boardController, _tile, _tileView) is { } target)
            SpawnGoalIconFlyout(target, _tile, _tileView, _boardController.BoardCancelTokenSource.Token);
    }

    static GoalTarget? GetGoalTarget(BoardController boardController, TileType tile, TileViewType tileView) =>
        tileView.SpriteRenderer == null ? null : boardController.Goals.FindOpenTarget(goal => goal.GetTarget(tile));

    async Task SpawnGoalIconFlyoutAfterTileTurnedOff(GoalTarget target, TileType tile, TileViewType tileView, CancellationToken cancel)
    {
        // The view lets go of its renderer when it goes, and the icon needs what that showed.
        var shown = tileView.SpriteRenderer.OrNull()?.Sprite;
        while (tile.TileArchetype is not FixedCollectable_TileArchetype && tileView.SpriteRenderer is { IsDestroyed: false, Object.ActiveInHierarchy: true }
            && !cancel.IsCancellationRequested)
            await Wait.NextFrame(CancellationToken.None);
        if (!cancel.IsCancellationRequested) SpawnGoalIconFlyout(target, tile, tileView, cancel, shown);
    }

    void SpawnGoalIconFlyout(GoalTarget target, TileType tile, TileViewType tileView, CancellationToken cancel, Sprite? shown = null)
    {
        var icon = shown ?? tileView.SpriteRenderer.OrNull()?.Sprite;
        if (!tile.TileArchetype.HasTag(TileTag.StandardColour) && tile.TileArchetype is BaseTileArchetype archetype) icon = RequireBoardUI().ViewLibrary.GetArchetypeIcon(archetype);
        Service.Get<Match3EffectsService>().SpawnGoalIconFlyout(icon, tileView.Position, target, cancel).Forget();
    }
}
