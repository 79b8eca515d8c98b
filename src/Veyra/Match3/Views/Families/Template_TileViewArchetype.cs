using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>Shows each tile as a copy of an authored template.</summary>
public abstract class Template_TileViewArchetype<TileType, TileViewType> : SceneObject_TileViewArchetype<TileType, TileViewType>
    where TileType : Tile where TileViewType : SceneObject_TileViewData, new()
{
    [Authored] SceneObject? template;

    SceneObjectRecycler? templateRecycler;

    protected override void OnTileViewInit(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        if (template == null) throw new InvalidOperationException($"No template has been set on {Name}");
        templateRecycler?.ReleaseAll();
        if (BoardContainer is { } container) templateRecycler = new(template, container);
    }

    protected override SceneObject GetSceneObject(TileType _tile, TileViewType _tileView, BoardController _boardController) => Recycler.GetNew();

    protected override void DestroySceneObject(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        Recycler.Release(_tileView.SceneObject);
        _tileView.SceneObject = null;
    }

    SceneObjectRecycler Recycler => templateRecycler ?? throw new InvalidOperationException($"The template recycler of {Name} has not been created");
}
