namespace Veyra.Match3;

/// <summary>A piece that only bombs can open. It opens further with each hit.</summary>
public sealed class BombDamageOnly_TileViewArchetype : Template_TileViewArchetype<Tile, Animator_TileViewData>
{
    static readonly int Open1 = Animator.Hash("Open1"), Open2 = Animator.Hash("Open2"),
        Destroyed = Animator.Hash("Destroyed"), Off = Animator.Hash("Off");

    [Authored] Sprite? goalIconFlyoutSprite;

    protected override void OnTileCreated(Tile tile, Animator_TileViewData tileView, BoardController boardController)
    {
        base.OnTileCreated(tile, tileView, boardController);
        tileView.Animator = tileView.SceneObject.OrNull()?.GetComponentInChildren<Animator>();
    }

    protected override void OnTileTick(Tile tile, Animator_TileViewData tileView, BoardController boardController)
    {
        if (tileView.Animator is not { IsDestroyed: false } animator) return;
        animator.SetBool(Open1, tile.Health < 3);
        animator.SetBool(Open2, tile.Health < 2);
        animator.SetBool(Destroyed, tile.Health < 1);
    }

    protected override Task RunTileAnimation(TileAnimationEvent e, Tile tile, Animator_TileViewData tileView,
        BoardController boardController, CancellationToken cancel)
    {
        if (e.Type != AnimationType.TileDestroyed) return base.RunTileAnimation(e, tile, tileView, boardController, cancel);
        if (SpawnGoalIconFlyout(goalIconFlyoutSprite, tileView.Position, tile, boardController, cancel)) return Task.CompletedTask;
        return tileView.Animator.WaitForEndAsync(Off, cancel);
    }
}
