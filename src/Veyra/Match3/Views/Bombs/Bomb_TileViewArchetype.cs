using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Widgets;
using Veyra.Events;
using static Veyra.Match3.DirectionUtils;

namespace Veyra.Match3;

/// <summary>
/// Shows all bombs. The board waits for what is awaited here. Flights and sparks that are only started continue by themselves
/// until the level ends.
/// </summary>
public sealed class Bomb_TileViewArchetype : SceneObject_TileViewArchetype<Bomb_Tile, SceneObject_TileViewData>
{
    [Authored] SceneObject? homingBomb, largeBomb, horizontalBomb, verticalBomb, rainbowBomb;

    /// <summary>How much each adds to the camera shake, which is capped at 1.</summary>
    [Authored] float bombCameraShake, hugeBombCameraShake;
    [Authored] float rocketCameraShake, doubleRocketCameraShake, tripleRocketCameraShake, rainbowBombCameraShake;

    SceneObjectRecycler? homingRecycler, largeRecycler, horizontalRecycler, verticalRecycler, rainbowRecycler;

    static Match3EffectsService EffectsService => Service.Get<Match3EffectsService>();

    protected override void OnTileViewInit(Bomb_Tile tile, SceneObject_TileViewData tileView, BoardController boardController)
    {
        base.OnTileViewInit(tile, tileView, boardController);
        var homing = Require(homingBomb, nameof(homingBomb));
        var large = Require(largeBomb, nameof(largeBomb));
        var horizontal = Require(horizontalBomb, nameof(horizontalBomb));
        var vertical = Require(verticalBomb, nameof(verticalBomb));
        var rainbow = Require(rainbowBomb, nameof(rainbowBomb));
        if (BoardContainer is not { } container) return;
        homingRecycler = new(homing, container);
        largeRecycler = new(large, container);
        horizontalRecycler = new(horizontal, container);
        verticalRecycler = new(vertical, container);
        rainbowRecycler = new(rainbow, container);
    }

    protected override void OnTileCreated(Bomb_Tile tile, SceneObject_TileViewData tileView, BoardController boardController)
    {
        base.OnTileCreated(tile, tileView, boardController);
        // A bomb that has left the board may still request its effects, but is no longer visible.
        if (tile.Removed) tileView.SceneObject.OrNull()?.SetActive(false);
    }

    protected override SceneObject GetSceneObject(Bomb_Tile tile, SceneObject_TileViewData tileView, BoardController boardController)
    {
        tileView.Recycled = true;
        return GetBombRecycler(tile).GetNew();
    }

    protected override void DestroySceneObject(Bomb_Tile tile, SceneObject_TileViewData tileView, BoardController boardController)
    {
        var recycler = GetBombRecycler(tile);
        if (tileView.SceneObject != null && tileView.AutoDestroy)
        {
            if (tileView.Recycled) recycler.Release(tileView.SceneObject);
            else Destroy(tileView.SceneObject);
        }
        tileView.SceneObject = null;
    }

    /// <exception cref="InvalidOperationException">There is no such kind of bomb, or no board has one yet.</exception>
    SceneObjectRecycler GetBombRecycler(Bomb_Tile tile) => tile.BombType switch
    {
        BombType.Homing => homingRecycler,
        BombType.Large => largeRecycler,
        BombType.HorizontalRow => horizontalRecycler,
        BombType.VerticalRow => verticalRecycler,
        BombType.Rainbow => rainbowRecycler,
        _ => throw new InvalidOperationException($"Invalid tile bomb type: {tile.BombType}"),
    } ?? throw new InvalidOperationException($"No recycler set for bomb type: {tile.BombType}");

    SceneObject Require(SceneObject? template, string name) =>
        template != null ? template : throw new InvalidOperationException($"No {name} set on {Name}");

    static Animator? AnimatorOf(SceneObject_TileViewData view) =>
        view.SceneObject.OrNull()?.GetComponentInChildren<Animator>(includeInactive: true);

    protected override async Task RunTileAnimation(TileAnimationEvent e, Bomb_Tile tile, SceneObject_TileViewData tileView,
        BoardController boardController, CancellationToken cancel)
    {
        if (tileView.SceneObject == null) return;
        switch (e.Type)
        {
            case AnimationType.TileSpawned:
                EffectsService.SpawnTileMatchBoosterSpawnPFX(tile);
                var growing = base.RunTileAnimation(e, tile, tileView, boardController, cancel);
                tileView.SceneObject.Transform.LocalScale = new(tileView.Scale, 1);       // now, or it flashes at full size
                await growing;
                return;
            case AnimationType.TileDestroyed:
                // A flight has taken over the object.
                if (!tileView.AutoDestroy || tile.BombType == BombType.Homing) return;
                if (tile.BombType == BombType.Rainbow || tile is { BombType: BombType.Large, Frozen: true })
                    await WaitForExplosion(tile, tileView, cancel);
                break;
            case AnimationType.HomingBomb: await Fly(e, tile, tileView.SceneObject, cancel); return;
            case AnimationType.HomingBombNewFlyout: await HomingBombNewFlyoutAnimation(e, tile, cancel); return;
            case AnimationType.HomingBombInitial: await HomingBombInitialAnimation(e.TargetPos, tile, tileView, cancel); return;
            case AnimationType.BombExplode: await BombExplodeAnimation(e.TargetPos, tileView, cancel); return;
            case AnimationType.BombExplodeParticlesOnly: EffectsService.SpawnPFX(Match3PFXType.Bomb, e.TargetPos, 0); return;
            case AnimationType.BombComboExplode:
                EffectsService.SpawnPFX(Match3PFXType.LargeBomb, e.TargetPos, 0);
                Shake(hugeBombCameraShake);
                return;
            case AnimationType.HorizontalRocket: await RocketAnimation(true, e.TargetPos, tileView, cancel); return;
            case AnimationType.VerticalRocket: await RocketAnimation(false, e.TargetPos, tileView, cancel); return;
            case AnimationType.QuadRocket: await QuadRocketAnimation(e.TargetPos, tileView, cancel); return;
            case AnimationType.TripleRowQuadRocket:
                SpawnTripleRowQuadRocketEffects(e.TargetPos, boardController, cancel).Forget();
                return;
            case AnimationType.BoosterCombine: await BoosterCombineAnimation(e.Target, tile, tileView, cancel); return;
            case AnimationType.RainbowBombCharging: AnimatorOf(tileView)?.SetBool(ChargeAnimPropId, true); return;
            case AnimationType.RainbowTargetColour:
                EffectsService.ShowRainbowTargetLine(tile.Position, e.TargetPos, cancel);
                EffectsService.ShowRainbowReplaceMarker(e.TargetPos, e.AnimTime, cancel).Forget();
                return;
            case AnimationType.RainbowCreateBombCharging: RainbowCreateBombChargingAnimation(tile, tileView); return;
            case AnimationType.RainbowCreateBomb: EffectsService.ShowRainbowTargetLine(tile.Position, e.TargetPos, cancel); return;
            case AnimationType.RainbowBombExplode: await RainbowBombExplodeAnimation(false, tileView, cancel); return;
            case AnimationType.RainbowDoubleBombExplode: await RainbowBombExplodeAnimation(true, tileView, cancel); return;
        }
        await base.RunTileAnimation(e, tile, tileView, boardController, cancel);
    }

    /// <summary>Waits for an explosion to end. A bomb removed in another way has nothing to wait for.</summary>
    static async Task WaitForExplosion(Bomb_Tile tile, SceneObject_TileViewData view, CancellationToken cancel)
    {
        if (view.SceneObject is not { ActiveInHierarchy: true } || AnimatorOf(view) is not { } animator) return;
        bool isExploding = animator.GetBool(ExplodedAnimPropId)
            || (tile.BombType == BombType.Rainbow && animator.GetBool(DoubleExplodedAnimPropId));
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

    /// <summary>Hides the two bombs, and plays an effect in which they merge.</summary>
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

    // A homing bomb first hits its own square, then flies off. An object from the effects service replaces it.

    protected override void OnTileUpdate(Bomb_Tile tile, SceneObject_TileViewData tileView, BoardController boardController)
    {
        if (tileView.AutoDestroy) base.OnTileUpdate(tile, tileView, boardController);       // else its flight moves it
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

    /// <summary>Launches one more flight from the same bomb.</summary>
    Task HomingBombNewFlyoutAnimation(TileAnimationEvent request, Bomb_Tile tile, CancellationToken cancel)
    {
        var bomb = EffectsService.CreateNewHomingBomb();
        bomb.Transform.Position = RequireBoardUI().BoardToLocalPosition(tile.Position);
        return Fly(request, tile, bomb, cancel);
    }

    Task Fly(TileAnimationEvent request, Bomb_Tile tile, SceneObject bomb, CancellationToken cancel)
    {
        int flight = request.Data is int index ? index : 0;
        return EffectsService.SpawnHomingBomb(tile.Position, request.TargetPos, request.Target, bomb, cancel,
            () => UpdateHomingBombTarget(tile, flight));
    }

    /// <summary>Where the bomb's flight should go now; null when it has no such flight.</summary>
    Int2? UpdateHomingBombTarget(Bomb_Tile tile, int bombIndex)
    {
        if (BoardState is not { } board) return Int2.Zero;
        return BombDamage.UpdateHomingBombTarget(tile, bombIndex, board) is { } target
            ? target.TargetTile?.Position ?? target.TargetPos
            : null;
    }

    // Shared by the animators of all bombs, in flight or not.

    internal static readonly int ExplodedAnimPropId = Animator.Hash("exploded");
    internal static readonly int DoubleExplodedAnimPropId = Animator.Hash("doubleExploded");
    internal static readonly int ChargeAnimPropId = Animator.Hash("charging");
    internal static readonly int RaisedAnimPropId = Animator.Hash("raised");
    internal static readonly int InitialAnimPropId = Animator.Hash("initial");

    internal static readonly int ExplosionAnimStateId = Animator.Hash("Explode");
    internal static readonly int ExplosionDoubleAnimStateId = Animator.Hash("DoubleExplode");
    internal static readonly int RaiseAnimStateId = Animator.Hash("Raise");
    internal static readonly int ExplodeAnimStateId = ExplosionAnimStateId;
    internal static readonly int OffAnimStateId = Animator.Hash("Off");

    /// <summary>A bomb combined with a rainbow bomb charges as one, whatever it was before.</summary>
    void RainbowCreateBombChargingAnimation(Bomb_Tile tile, SceneObject_TileViewData view)
    {
        var place = view.SceneObject!.Transform.Position;
        GetBombRecycler(tile).Release(view.SceneObject);
        view.SceneObject = RequireBoardUI().ViewLibrary.RainbowBombTemplate.Instantiate();
        view.SceneObject.Transform.Position = place;
        view.Recycled = false;
        AnimatorOf(view)?.SetBool(ChargeAnimPropId, true);
    }

    async Task RainbowBombExplodeAnimation(bool isDouble, SceneObject_TileViewData view, CancellationToken cancel)
    {
        EventManager.Fire(this, new RainbowBombExplodedEvent());
        view.SceneObject!.SetActive(true);
        if (AnimatorOf(view) is not { } animator) return;
        animator.SetBool(ChargeAnimPropId, true);
        animator.SetBool(isDouble ? DoubleExplodedAnimPropId : ExplodedAnimPropId, true);
        await Wait.Seconds(AnimationSettings.RainbowBombExplodeTime, cancel);
        Shake(rainbowBombCameraShake);
    }

    // Rockets fly on by themselves; the board only waits for their launch.

    async Task RocketAnimation(bool horizontal, Int2 position, SceneObject_TileViewData view, CancellationToken cancel)
    {
        EffectsService.SpawnDuelRockets(horizontal, position, cancel).Forget();
        view.SceneObject!.SetActive(false);
        await Wait.Seconds(AnimationSettings.RowBombDelay, cancel);
        Shake(rocketCameraShake);
    }

    async Task QuadRocketAnimation(Int2 position, SceneObject_TileViewData view, CancellationToken cancel)
    {
        EffectsService.SpawnQuadRockets(position, view, cancel).Forget();
        await Wait.Seconds(AnimationSettings.RowBombDelay, cancel);
        Shake(doubleRocketCameraShake);
    }

    /// <summary>Three rows at once, and then three columns.</summary>
    async Task SpawnTripleRowQuadRocketEffects(Int2 position, BoardController boardController, CancellationToken cancel)
    {
        var effects = EffectsService;
        Fire(Left, Down);
        Fire(Right, Down);
        Shake(tripleRocketCameraShake);
        await Wait.Seconds(boardController.BoardView.AnimationSettings.LargeBombComboRowDelay, cancel);
        Fire(Down, Left);
        Fire(Up, Left);
        Shake(tripleRocketCameraShake);

        void Fire(Int2 direction, Int2 beside)
        {
            effects.SpawnRocketPFX(position, direction, null, cancel).Forget();
            effects.SpawnRocketPFX(position + beside, direction, null, cancel).Forget();
            effects.SpawnRocketPFX(position - beside, direction, null, cancel).Forget();
        }
    }
}
