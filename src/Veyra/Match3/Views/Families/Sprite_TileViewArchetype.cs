using Larkspur.GameFramework;
using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>Shows each tile as one picture, which is updated after every tick.</summary>
public abstract class Sprite_TileViewArchetype<TileType, TileViewType> : TweenTransform_TileViewArchetype<TileType, TileViewType>
    where TileType : Tile where TileViewType : SpriteRenderer_TileViewData, new()
{
    [Authored] protected SortingLayer sortingLayer = SortingLayer.Default;
    [Authored] protected int orderInLayer = 1;

    protected SceneObjectRecycler? spriteSceneObjectRecycler;

    /// <summary>Null shows nothing.</summary>
    protected abstract Sprite? GetSprite(TileType tile, TileViewType tileView, BoardController boardController);

    protected abstract Color GetColour(TileType tile, TileViewType tileView, BoardController boardController);

    protected override void OnTileViewInit(TileType tile, TileViewType tileView, BoardController boardController)
    {
        spriteSceneObjectRecycler?.ReleaseAll();
        spriteSceneObjectRecycler = null;
        base.OnTileViewInit(tile, tileView, boardController);
    }

    protected override void OnTileCreated(TileType tile, TileViewType tileView, BoardController boardController)
    {
        RequireBoardUI();
        base.OnTileCreated(tile, tileView, boardController);
        if (GetSprite(tile, tileView, boardController) is not { } sprite) return;
        tileView.SceneObject = CreateNewSpriteSceneObject(tileView);
        if (tileView.SceneObject is not { } shown) return;
        var renderer = shown.GetComponent<SpriteRenderer>() ?? shown.GetComponent<TileViewShadowHighlightDisplay>()?.NormalRenderer;
        if (renderer != null)
        {
            tileView.SpriteRenderer = renderer;
            renderer.Sprite = sprite;
            renderer.Color = GetColour(tile, tileView, boardController);
            renderer.SortingLayer = sortingLayer;
            renderer.SortingOrder = orderInLayer;
            renderer.MaskInteraction = MaskInteraction.VisibleOutsideMask;
        }
        tileView.PlaceSceneObject();
    }

    protected override void OnTileUpdate(TileType tile, TileViewType tileView, BoardController boardController)
    {
        base.OnTileUpdate(tile, tileView, boardController);
        tileView.PlaceSceneObject();
    }

    protected override void OnTileTick(TileType tile, TileViewType tileView, BoardController boardController)
    {
        if (tileView.SpriteRenderer == null) return;
        tileView.SpriteRenderer.Sprite = GetSprite(tile, tileView, boardController);
        tileView.SpriteRenderer.Color = GetColour(tile, tileView, boardController);
    }

    protected override void OnTileDestroyed(TileType tile, TileViewType tileView, BoardController boardController)
    {
        if (tileView.SceneObject is not null) DestroySpriteSceneObject(tileView, tile);
        base.OnTileDestroyed(tile, tileView, boardController);
    }

    protected virtual SceneObject? CreateNewSpriteSceneObject(TileViewType tileView)
    {
        if (BoardContainer is null) return null;
        if (spriteSceneObjectRecycler is not { IsValid: true }) SetUpRecycler();
        return (spriteSceneObjectRecycler ?? throw new InvalidOperationException($"The sprite recycler of {Name} is null")).GetNew();
    }

    /// <summary>Creates this board's object pool.</summary>
    protected virtual void SetUpRecycler()
    {
        if (BoardContainer is not { } container) return;
        var template = new SceneObject("Sprite Tile View", container.Object);
        template.SetActive(false);
        template.AddComponent<SpriteRenderer>();
        spriteSceneObjectRecycler = new(template, container);
    }

    void DestroySpriteSceneObject(TileViewType tileView, TileType tile)
    {
        try
        {
            if (spriteSceneObjectRecycler is { } recycler) recycler.Release(tileView.SceneObject);
            else EngineObject.Destroy(tileView.SceneObject);
        }
        catch (Exception error)
        {
            EngineLog.Error($"{Name} could not remove its {tile.GetType().Name} at {tile.Position}: {error.Message}");
            throw;
        }
        tileView.SceneObject = null;
        tileView.SpriteRenderer = null;
    }

    // Tiles that count for a goal fly there instead of vanishing.

    protected override Task RunTileAnimation(TileAnimationEvent e, TileType tile, TileViewType tileView,
        BoardController boardController, CancellationToken cancel)
    {
        if (!IsCollected(e, tile) || GetGoalTarget(boardController, tile, tileView) is not { } target)
            return base.RunTileAnimation(e, tile, tileView, boardController, cancel);
        SpawnGoalIconFlyoutAfterTileTurnedOff(target, tile, tileView, cancel).Forget();
        return Task.CompletedTask;
    }

    protected override void OnTileDamaged(TileType tile, TileViewType tileView, BoardController boardController)
    {
        if (tile.Health > 0 && tile.TileArchetype.CollectGoalWhenDamaged
            && GetGoalTarget(boardController, tile, tileView) is { } target)
            SpawnGoalIconFlyout(target, tile, tileView, boardController.BoardCancelTokenSource.Token);
    }

    static GoalTarget? GetGoalTarget(BoardController boardController, TileType tile, TileViewType tileView) =>
        tileView.SpriteRenderer == null ? null : boardController.Goals.FindOpenTarget(goal => goal.GetTarget(tile));

    async Task SpawnGoalIconFlyoutAfterTileTurnedOff(GoalTarget target, TileType tile, TileViewType tileView, CancellationToken cancel)
    {
        // The view drops its renderer when it is destroyed, but the icon needs the sprite.
        var shown = tileView.SpriteRenderer.OrNull()?.Sprite;
        while (tile.TileArchetype is not FixedCollectable_TileArchetype
            && tileView.SpriteRenderer is { IsDestroyed: false, Object.ActiveInHierarchy: true }
            && !cancel.IsCancellationRequested)
            await Wait.NextFrame(CancellationToken.None);
        if (!cancel.IsCancellationRequested) SpawnGoalIconFlyout(target, tile, tileView, cancel, shown);
    }

    void SpawnGoalIconFlyout(GoalTarget target, TileType tile, TileViewType tileView, CancellationToken cancel, Sprite? shown = null)
    {
        var icon = shown ?? tileView.SpriteRenderer.OrNull()?.Sprite;
        if (!tile.TileArchetype.HasTag(TileTag.StandardColour) && tile.TileArchetype is BaseTileArchetype archetype)
            icon = RequireBoardUI().ViewLibrary.GetArchetypeIcon(archetype);
        Service.Get<Match3EffectsService>().SpawnGoalIconFlyout(icon, tileView.Position, target, cancel).Forget();
    }
}

public class SpriteRenderer_TileViewData : SceneObject_TileViewData
{
    public SpriteRenderer? SpriteRenderer;
}
