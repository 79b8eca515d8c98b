using Larkspur.Events;
using Veyra.Events;

namespace Veyra.Match3;

// A homing bomb first blasts its own square and then flies off: an object of the effects service takes its place.
partial class Bomb_TileViewArchetype
{
    protected override void OnTileUpdate(Bomb_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController)
    {
        if (_tileView.AutoDestroy) base.OnTileUpdate(_tile, _tileView, _boardController);       // else its flight moves it
    }

    async Task HomingBombInitialAnimation(Int2 position, Bomb_Tile tile, SceneObject_TileViewData view, CancellationToken cancel)
    {
        if (BoardController is not { BoardView.AnimationSettings: { } timings }) return;
        EventManager.Fire(this, new HomingBombFiredEvent());
        var place = view.SceneObject!.Transform.Position;
        GetBombRecycler(tile).Release(view.SceneObject);
        var bomb = view.SceneObject = EffectsService.CreateNewHomingBomb();
        bomb.Transform.Position = place;
        view.AutoDestroy = false;
        AnimatorOf(view)?.SetBool(InitialAnimPropId, true);
        try
        {
            await Wait.Seconds(timings.HomingBombExplodeAnimTime, cancel);
            EffectsService.SpawnPFX(Match3PFXType.HomingBombInitialBlast, position, 0);
            EventManager.Fire("HomingBombInitialExplosion", this);
            await Wait.Seconds(timings.HomingBombPfxTime, cancel);
        }
        catch (OperationCanceledException) { }      // the level has ended
        if (tile.Removed) EffectsService.ReleaseHomingBomb(bomb);
    }

    /// <summary>One more flight from the same bomb.</summary>
    Task HomingBombNewFlyoutAnimation(TileAnimationEvent request, Bomb_Tile tile, CancellationToken cancel)
    {
        var bomb = EffectsService.CreateNewHomingBomb();
        bomb.Transform.Position = RequireBoardUI().BoardToLocalPosition(tile.Position);
        return Fly(request, tile, bomb, cancel);
    }

    Task Fly(TileAnimationEvent request, Bomb_Tile tile, SceneObject bomb, CancellationToken cancel)
    {
        int flight = request.Data is int index ? index : 0;
        return EffectsService.SpawnHomingBomb(tile.Position, request.TargetPos, request.Target, bomb, cancel, () => UpdateHomingBombTarget(tile, flight));
    }

    /// <summary>Where the bomb's flight should go now; null when it has no such flight.</summary>
    Int2? UpdateHomingBombTarget(Bomb_Tile tile, int bombIndex)
    {
        if (BoardState is not { } board) return Int2.Zero;
        return BombDamage.UpdateHomingBombTarget(tile, bombIndex, board) is { } target ? target.TargetTile?.Position ?? target.TargetPos : null;
    }
}
