using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>Shows each tile as one picture, which is chosen anew after every tick.</summary>
public abstract partial class Sprite_TileViewArchetype<TileType, TileViewType> : TweenTransform_TileViewArchetype<TileType, TileViewType>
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
}
