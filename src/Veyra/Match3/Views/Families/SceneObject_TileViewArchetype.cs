using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.Widgets;

namespace Veyra.Match3;

/// <summary>Shows each tile as one scene object, which the view supplies.</summary>
public abstract class SceneObject_TileViewArchetype<TileType, TileViewType> : TweenTransform_TileViewArchetype<TileType, TileViewType>
    where TileType : Tile where TileViewType : SceneObject_TileViewData, new()
{
    protected abstract SceneObject GetSceneObject(TileType tile, TileViewType tileView, BoardController boardController);

    protected abstract void DestroySceneObject(TileType tile, TileViewType tileView, BoardController boardController);

    protected override void OnTileCreated(TileType tile, TileViewType tileView, BoardController boardController)
    {
        RequireBoardUI();
        if (BoardContainer is null) return;
        tileView.SceneObject = GetSceneObject(tile, tileView, boardController);
        base.OnTileCreated(tile, tileView, boardController);
        tileView.PlaceSceneObject();
    }

    protected override void OnTileUpdate(TileType tile, TileViewType tileView, BoardController boardController)
    {
        base.OnTileUpdate(tile, tileView, boardController);
        tileView.PlaceSceneObject();
    }

    protected override void OnTileDestroyed(TileType tile, TileViewType tileView, BoardController boardController)
    {
        DestroySceneObject(tile, tileView, boardController);
        base.OnTileDestroyed(tile, tileView, boardController);
    }

    /// <summary>Sends an icon flying from the tile to the first goal that counts it and hasn't exceeded its target.</summary>
    /// <returns>Whether there is such a goal.</returns>
    protected bool SpawnGoalIconFlyout(Sprite? goalIconFlyoutSprite, Vector2 position, TileType tile, BoardController boardController,
        CancellationToken cancel)
    {
        if (goalIconFlyoutSprite == null) throw new ArgumentNullException(nameof(goalIconFlyoutSprite));
        if (boardController.Goals.FindOpenTarget(goal => goal.GetTarget(tile)) is not { } target) return false;
        Service.Get<Match3EffectsService>().SpawnGoalIconFlyout(goalIconFlyoutSprite, position, target, cancel).Forget();
        return true;
    }
}

public class SceneObject_TileViewData : TweenTransform_TileViewData
{
    public SceneObject? SceneObject;

    /// <summary>Whether the object returns to its pool instead of being destroyed.</summary>
    public bool Recycled;

    /// <summary>False once an effect has taken over the object, which then outlives the view.</summary>
    public bool AutoDestroy = true;

    public void PlaceSceneObject()
    {
        if (SceneObject == null) return;
        SceneObject.Transform.LocalPosition = new(Position, 0);
        SceneObject.Transform.LocalScale = new(Scale, 1);
    }
}

/// <summary>Shows each tile as a copy of an authored template.</summary>
public abstract class Template_TileViewArchetype<TileType, TileViewType> : SceneObject_TileViewArchetype<TileType, TileViewType>
    where TileType : Tile where TileViewType : SceneObject_TileViewData, new()
{
    [Authored] SceneObject? template;

    SceneObjectRecycler? templateRecycler;

    protected override void OnTileViewInit(TileType tile, TileViewType tileView, BoardController boardController)
    {
        if (template == null) throw new InvalidOperationException($"No template has been set on {Name}");
        templateRecycler?.ReleaseAll();
        if (BoardContainer is { } container) templateRecycler = new(template, container);
    }

    protected override SceneObject GetSceneObject(TileType tile, TileViewType tileView, BoardController boardController) =>
        Recycler.GetNew();

    protected override void DestroySceneObject(TileType tile, TileViewType tileView, BoardController boardController)
    {
        Recycler.Release(tileView.SceneObject);
        tileView.SceneObject = null;
    }

    SceneObjectRecycler Recycler =>
        templateRecycler ?? throw new InvalidOperationException($"The template recycler of {Name} has not been created");
}

public class Animator_TileViewData : SceneObject_TileViewData
{
    public Animator? Animator;
}
