namespace Veyra.Match3;

/// <summary>A piece that only bombs can open. It opens further with each hit.</summary>
public sealed class BombDamageOnly_TileViewArchetype : Template_TileViewArchetype<Tile, Animator_TileViewData>
{
    static readonly int Open1 = Animator.Hash("Open1"), Open2 = Animator.Hash("Open2"),
        Destroyed = Animator.Hash("Destroyed"), Off = Animator.Hash("Off");

    [Authored] Sprite? goalIconFlyoutSprite;

    protected override void OnTileCreated(Tile _tile, Animator_TileViewData _tileView, BoardController _boardController)
    {
        base.OnTileCreated(_tile, _tileView, _boardController);
        _tileView.Animator = _tileView.SceneObject.OrNull()?.GetComponentInChildren<Animator>();
    }

    protected override void OnTileTick(Tile _tile, Animator_TileViewData _tileView, BoardController _boardController)
    {
        if (_tileView.Animator is not { IsDestroyed: false } animator) return;
        animator.SetBool(Open1, _tile.Health < 3);
        animator.SetBool(Open2, _tile.Health < 2);
        animator.SetBool(Destroyed, _tile.Health < 1);
    }

    protected override Task RunTileAnimation(TileAnimationEvent _event, Tile _tile, Animator_TileViewData _tileView,
        BoardController _boardController, CancellationToken _cancel)
    {
        if (_event.Type != AnimationType.TileDestroyed) return base.RunTileAnimation(_event, _tile, _tileView, _boardController, _cancel);
        if (SpawnGoalIconFlyout(goalIconFlyoutSprite, _tileView.Position, _tile, _boardController, _cancel)) return Task.CompletedTask;
        return _tileView.Animator.WaitForEndAsync(Off, _cancel);
    }
}
