using System.Numerics;
using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

/// <summary>A basket whose collectables pop out one by one and fly to their goal.</summary>
/// <remarks>
/// The template's first child has the basket's animator. That child's first child contains the collectables, with the last to
/// leave at the end. Each collectable has an animator, and the first child of its first child marks where its icon starts.
/// </remarks>
public sealed class CollectionBasket_TileViewArchetype : Template_TileViewArchetype<CollectionBasket_Tile, SceneObject_TileViewData>
{
    const int MaxCollectableCount = 8;

    static readonly int explodedPropId = Animator.Hash("exploded"), explodeStateId = Animator.Hash("Explode");

    [Authored] Sprite? goalIconFlyoutSprite;

    protected override void OnTileCreated(CollectionBasket_Tile tile, SceneObject_TileViewData tileView, BoardController boardController)
    {
        base.OnTileCreated(tile, tileView, boardController);
        if (GetCollectableContainer(tileView) is not { } container) return;
        for (int i = 0; i < container.ChildCount; i++)
            container.GetChild(i).Object.SetActive(tile.CollectablesRemaining >= container.ChildCount - i);
        // Large baskets extend right and up from their own square.
        var basket = container.Parent!;
        basket.LocalScale = new(tile.Size.X, tile.Size.Y, 1);
        basket.LocalPosition = new Vector3(tile.Size.X - 1, tile.Size.Y - 1, 0) / 2;
    }

    protected override async Task RunTileAnimation(TileAnimationEvent e, CollectionBasket_Tile tile,
        SceneObject_TileViewData tileView, BoardController boardController, CancellationToken cancel)
    {
        if (e.Type == AnimationType.TileDestroyed)
        {
            // A basket removed before it is empty hasn't played its ending yet.
            if (BasketAnimator(tileView) is { } animator)
            {
                animator.SetBool(explodedPropId, true);
                await animator.WaitForEndAsync(explodeStateId, cancel);
            }
            return;
        }
        if (e.Type == AnimationType.TileCollected)
        {
            EventManager.Fire(this, new TileCollectedEvent());
            if (GetCollectableContainer(tileView) is not { } container) return;
            int remaining = tile.CollectablesRemaining;        // others may leave while this one does
            await TakeOut(container.GetChild(MaxCollectableCount - 1 - remaining).Object, tile, boardController, cancel);
            if (remaining == 0 && BasketAnimator(tileView) is { } animator)
            {
                animator.SetBool(explodedPropId, true);
                await animator.WaitForEndAsync(explodeStateId, cancel);
            }
        }
        await base.RunTileAnimation(e, tile, tileView, boardController, cancel);
    }

    public Transform? GetCollectableContainer(SceneObject_TileViewData tileView) =>
        tileView.SceneObject is { IsDestroyed: false } shown ? shown.Transform.GetChild(0).GetChild(0) : null;

    async Task TakeOut(SceneObject collectable, CollectionBasket_Tile tile, BoardController boardController, CancellationToken cancel)
    {
        var animator = collectable.GetComponent<Animator>();
        animator?.SetBool(explodedPropId, true);
        await animator.WaitForEndAsync(explodeStateId, cancel);
        if (collectable.IsDestroyed) return;
        SpawnGoalIconFlyout(goalIconFlyoutSprite, Flat(collectable.Transform.GetChild(0).GetChild(0).Position),
            tile, boardController, cancel);
        collectable.SetActive(false);
    }

    static Animator? BasketAnimator(SceneObject_TileViewData view) =>
        view.SceneObject is { IsDestroyed: false } shown ? shown.Transform.GetChild(0).Object.GetComponent<Animator>() : null;
}
