using Larkspur.GameFramework;
using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>Shows each tile as one picture, which is chosen anew after every tick.</summary>
public abstract class Sprite_TileViewArchetype<TileType, TileViewType> : TweenTransform_TileViewArchetype<TileType, TileViewType>
    where TileType : Tile where TileViewType : SpriteRenderer_TileViewData, new()
{
    [Authored] protected SortingLayer sortingLayer = SortingLayer.Default;
    [Authored] protected int orderInLayer = 1;

    protected SceneObjectRecycler? spriteSceneObjectRecycler;

    /// <summary>Null shows nothing.</summary>
    protected abstract Sprite? GetSprite(TileType _tile, TileViewType _tileView, BoardController _boardController);

    protected abstract Color GetColour(TileType _tile, TileViewType _tileView, BoardController _boardController);

    protected override void OnTileViewInit(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        spriteSceneObjectRecycler?.ReleaseAll();
        spriteSceneObjectRecycler = null;
        base.OnTileViewInit(_tile, _tileView, _boardController);
    }

    protected override void OnTileCreated(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        RequireBoardUI();
        base.OnTileCreated(_tile, _tileView, _boardController);
        if (GetSprite(_tile, _tileView, _boardController) is not { } sprite) return;
        _tileView.SceneObject = CreateNewSpriteSceneObject(_tileView);
        if (_tileView.SceneObject is not { } shown) return;
        var renderer = shown.GetComponent<SpriteRenderer>() ?? shown.GetComponent<TileViewShadowHighlightDisplay>()?.NormalRenderer;
        if (renderer != null)
        {
            _tileView.SpriteRenderer = renderer;
            renderer.Sprite = sprite;
            renderer.Color = GetColour(_tile, _tileView, _boardController);
            renderer.SortingLayer = sortingLayer;
            renderer.SortingOrder = orderInLayer;
            renderer.MaskInteraction = MaskInteraction.VisibleOutsideMask;
        }
        _tileView.PlaceSceneObject();
    }

    protected override void OnTileUpdate(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        base.OnTileUpdate(_tile, _tileView, _boardController);
        _tileView.PlaceSceneObject();
    }

    protected override void OnTileTick(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        if (_tileView.SpriteRenderer == null) return;
        _tileView.SpriteRenderer.Sprite = GetSprite(_tile, _tileView, _boardController);
        _tileView.SpriteRenderer.Color = GetColour(_tile, _tileView, _boardController);
    }

    protected override void OnTileDestroyed(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        if (_tileView.SceneObject is not null) DestroySpriteSceneObject(_tileView, _tile);
        base.OnTileDestroyed(_tile, _tileView, _boardController);
    }

    protected virtual SceneObject? CreateNewSpriteSceneObject(TileViewType _tileView)
    {
        if (BoardContainer is null) return null;
        if (spriteSceneObjectRecycler is not { IsValid: true }) SetUpRecycler();
        return (spriteSceneObjectRecycler ?? throw new InvalidOperationException($"The sprite recycler of {Name} is null")).GetNew();
    }

    /// <summary>Makes the pool of this board's objects.</summary>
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

    protected override Task RunTileAnimation(TileAnimationEvent _event, TileType _tile, TileViewType _tileView,
        BoardController _boardController, CancellationToken _cancel)
    {
        if (!IsCollected(_event, _tile) || GetGoalTarget(_boardController, _tile, _tileView) is not { } target)
            return base.RunTileAnimation(_event, _tile, _tileView, _boardController, _cancel);
        SpawnGoalIconFlyoutAfterTileTurnedOff(target, _tile, _tileView, _cancel).Forget();
        return Task.CompletedTask;
    }

    protected override void OnTileDamaged(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        if (_tile.Health > 0 && _tile.TileArchetype.CollectGoalWhenDamaged
            && GetGoalTarget(_boardController, _tile, _tileView) is { } target)
            SpawnGoalIconFlyout(target, _tile, _tileView, _boardController.BoardCancelTokenSource.Token);
    }

    static GoalTarget? GetGoalTarget(BoardController boardController, TileType tile, TileViewType tileView) =>
        tileView.SpriteRenderer == null ? null : boardController.Goals.FindOpenTarget(goal => goal.GetTarget(tile));

    async Task SpawnGoalIconFlyoutAfterTileTurnedOff(GoalTarget target, TileType tile, TileViewType tileView, CancellationToken cancel)
    {
        // The view lets go of its renderer when it goes, and the icon needs what that showed.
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
