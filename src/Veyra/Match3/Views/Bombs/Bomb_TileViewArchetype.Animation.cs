using Larkspur.Events;
using Larkspur.GameFramework;

namespace Veyra.Match3;

partial class Bomb_TileViewArchetype
{
    protected override async Task RunTileAnimation(TileAnimationEvent _event, Bomb_Tile _tile, SceneObject_TileViewData _tileView, BoardController _boardController, CancellationToken _cancel)
    {
        if (_tileView.SceneObject == null) return;
        switch (_event.Type)
        {
            case AnimationType.TileSpawned:
                EffectsService.SpawnTileMatchBoosterSpawnPFX(_tile);
                var growing = base.RunTileAnimation(_event, _tile, _tileView, _boardController, _cancel);
                _tileView.SceneObject.Transform.LocalScale = new(_tileView.Scale, 1);       // now, or it would be seen whole for a frame
                await growing;
                return;
            case AnimationType.TileDestroyed:
                // A flight has taken the object over.
                if (!_tileView.AutoDestroy || _tile.BombType == BombType.Homing) return;
                if (_tile.BombType == BombType.Rainbow || _tile is { BombType: BombType.Large, Frozen: true }) await WaitForExplosion(_tile, _tileView, _cancel);
                break;
            case AnimationType.HomingBomb: await Fly(_event, _tile, _tileView.SceneObject, _cancel); return;
            case AnimationType.HomingBombNewFlyout: await HomingBombNewFlyoutAnimation(_event, _tile, _cancel); return;
            case AnimationType.HomingBombInitial: await HomingBombInitialAnimation(_event.TargetPos, _tile, _tileView, _cancel); return;
            case AnimationType.BombExplode: await BombExplodeAnimation(_event.TargetPos, _tileView, _cancel); return;
            case AnimationType.BombExplodeParticlesOnly: EffectsService.SpawnPFX(Match3PFXType.Bomb, _event.TargetPos, 0); return;
            case AnimationType.BombComboExplode:
                EffectsService.SpawnPFX(Match3PFXType.LargeBomb, _event.TargetPos, 0);
                Shake(hugeBombCameraShake);
                return;
            case AnimationType.HorizontalRocket: await RocketAnimation(true, _event.TargetPos, _tileView, _cancel); return;
            case AnimationType.VerticalRocket: await RocketAnimation(false, _event.TargetPos, _tileView, _cancel); return;
            case AnimationType.QuadRocket: await QuadRocketAnimation(_event.TargetPos, _tileView, _cancel); return;
            case AnimationType.TripleRowQuadRocket: SpawnTripleRowQuadRocketEffects(_event.TargetPos, _boardController, _cancel).Forget(); return;
            case AnimationType.BoosterCombine: await BoosterCombineAnimation(_event.Target, _tile, _tileView, _cancel); return;
            case AnimationType.RainbowBombCharging: AnimatorOf(_tileView)?.SetBool(ChargeAnimPropId, true); return;
            case AnimationType.RainbowTargetColour:
                EffectsService.ShowRainbowTargetLine(_tile.Position, _event.TargetPos, _cancel);
                EffectsService.ShowRainbowReplaceMarker(_event.TargetPos, _event.AnimTime, _cancel).Forget();
                return;
            case AnimationType.RainbowCreateBombCharging: RainbowCreateBombChargingAnimation(_tile, _tileView); return;
            case AnimationType.RainbowCreateBomb: EffectsService.ShowRainbowTargetLine(_tile.Position, _event.TargetPos, _cancel); return;
            case AnimationType.RainbowBombExplode: await RainbowBombExplodeAnimation(false, _tileView, _cancel); return;
            case AnimationType.RainbowDoubleBombExplode: await RainbowBombExplodeAnimation(true, _tileView, _cancel); return;
        }
        await base.RunTileAnimation(_event, _tile, _tileView, _boardController, _cancel);
    }

    /// <summary>A bomb that goes off plays that to its end. One that is removed otherwise has nothing to wait for.</summary>
    static async Task WaitForExplosion(Bomb_Tile tile, SceneObject_TileViewData view, CancellationToken cancel)
    {
        if (view.SceneObject is not { ActiveInHierarchy: true } || AnimatorOf(view) is not { } animator) return;
        bool isExploding = animator.GetBool(ExplodedAnimPropId) || (tile.BombType == BombType.Rainbow && animator.GetBool(DoubleExplodedAnimPropId));
        if (isExploding) await animator.WaitForEndAsync(ExplosionAnimStateId, cancel, ExplosionDoubleAnimStateId);
    }

    async Task BombExplodeAnimation(Int2 position, SceneObject_TileViewData view, CancellationToken cancel)
    {
        AnimatorOf(view)?.SetBool(ExplodedAnimPropId, true);
        await Wait.Seconds(AnimationSettings.LargeBombWindUpTime, cancel);
        EffectsService.SpawnPFX(Match3PFXType.Bomb, position, 0);
        Shake(bombCameraShake);
        EventManager.Fire("BombSlamDown", this);
    }

    /// <summary>The two bombs make way for an effect in which they become one.</summary>
    async Task BoosterCombineAnimation(Tile? target, Bomb_Tile tile, SceneObject_TileViewData view, CancellationToken cancel)
    {
        if (target is null) throw new InvalidOperationException("Target not set on BoosterCombine animation event");
        if (BoardUI?.GetTileViewData(target, false) is not SceneObject_TileViewData targetView)
        {
            EngineLog.Error($"Unable to play booster combine animation, view data was null on target tile ({target})");
            return;
        }
        view.SceneObject!.SetActive(false);
        targetView.SceneObject.OrNull()?.SetActive(false);
        await EffectsService.SpawnBoosterCombine(tile, view, (Bomb_Tile)target, targetView, cancel);
    }

    static void Shake(float amount) => Service.TryGet<Match3CameraService>()?.ShakeCamera(amount);
}
