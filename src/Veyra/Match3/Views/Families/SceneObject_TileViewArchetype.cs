using System.Numerics;
using Larkspur.GameFramework;

namespace Veyra.Match3;

/// <summary>Shows each tile as one scene object, which the view supplies.</summary>
public abstract class SceneObject_TileViewArchetype<TileType, TileViewType> : TweenTransform_TileViewArchetype<TileType, TileViewType>
    where TileType : Tile where TileViewType : SceneObject_TileViewData, new()
{
    protected abstract SceneObject GetSceneObject(TileType _tile, TileViewType _tileView, BoardController _boardController);

    protected abstract void DestroySceneObject(TileType _tile, TileViewType _tileView, BoardController _boardController);

    protected override void OnTileCreated(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        RequireBoardUI();
        if (BoardContainer is null) return;
        _tileView.SceneObject = GetSceneObject(_tile, _tileView, _boardController);
        base.OnTileCreated(_tile, _tileView, _boardController);
        _tileView.PlaceSceneObject();
    }

    protected override void OnTileUpdate(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        base.OnTileUpdate(_tile, _tileView, _boardController);
        _tileView.PlaceSceneObject();
    }

    protected override void OnTileDestroyed(TileType _tile, TileViewType _tileView, BoardController _boardController)
    {
        DestroySceneObject(_tile, _tileView, _boardController);
        base.OnTileDestroyed(_tile, _tileView, _boardController);
    }

    /// <summary>Sends an icon from the tile to the first goal that counts it and isn't passed yet.</summary>
    /// <returns>Whether there is such a goal.</returns>
    protected bool SpawnGoalIconFlyout(Sprite? _goalIconFlyoutSprite, Vector2 _position, TileType _tile, BoardController _boardController, CancellationToken _cancel)
    {
        if (_goalIconFlyoutSprite == null) throw new ArgumentNullException(nameof(_goalIconFlyoutSprite));
        if (_boardController.Goals.FindOpenTarget(goal => goal.GetTarget(_tile)) is not { } target) return false;
        Service.Get<Match3EffectsService>().SpawnGoalIconFlyout(_goalIconFlyoutSprite, _position, target, _cancel).Forget();
        return true;
    }
}
