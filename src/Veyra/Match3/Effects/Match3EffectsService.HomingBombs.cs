using System.Numerics;

namespace Veyra.Match3;

// Homing bombs rise, fly to a target that may change on the way, and dive onto it.
partial class Match3EffectsService
{
    const float HomingFlightTime = 0.5f, HomingCorrectionTime = 0.2f;

    /// <summary>A bomb closer than this to its target, in cells, dives from where it is.</summary>
    const float HomingTolerance = 0.5f;

    /// <summary>How many frames until a bomb that no flight needs is reclaimed.</summary>
    const int StrayBombFrames = 31;

    int? noHomingBombFoundFirstFrame;

    /// <summary>Whether a bomb is on its way to a target.</summary>
    public bool HomingBombActiveOnBoard => Board is not null && match3Service.BoardController?.BoardState.MarkedHomingPositions.Count > 0;

    public SceneObject CreateNewHomingBomb() => HomingBombs.GetNew();

    public void ReleaseHomingBomb(SceneObject? bomb)
    {
        if (bomb != null && HomingBombs.Owns(bomb)) HomingBombs.Release(bomb);
    }

    /// <summary>
    /// Flies a bomb from its object's position to a target. Completes when it hits; the object then fades out on its own.
    /// </summary>
    /// <param name="targetTile">The tile to follow if it falls.</param>
    /// <param name="repickTarget">Asks the board for a new target; null keeps the old one.</param>
    public async Task SpawnHomingBomb(Int2 source, Int2 destination, Tile? targetTile, SceneObject homingBomb, CancellationToken cancel,
        Func<Int2?> repickTarget)
    {
        if (match3Service == null) throw new InvalidOperationException("Service has not been initialised");
        if (match3Service is not { BoardController: not null, BoardUI: { } board, BoardContainer: not null }) return;
        var animator = homingBomb.OrNull()?.GetComponentInChildren<Animator>();
        bool IsFlying() =>
            !cancel.IsCancellationRequested && Board == board && homingBomb is { IsDestroyed: false, ActiveInHierarchy: true }
                && animator != null;
        bool hasHit = false;
        try
        {
            if (!IsFlying()) return;
            animator!.SetBool(Bomb_TileViewArchetype.RaisedAnimPropId, true);
            animator.SetBool(Bomb_TileViewArchetype.InitialAnimPropId, true);
            var target = destination;
            void Repick() => target = repickTarget() ?? target;

            var start = homingBomb.Transform.Position;
            for (float time = 0; time < HomingFlightTime;)
            {
                Repick();
                time = Math.Clamp(time + Clock.DeltaTime, 0, HomingFlightTime);
                var aim = board.BoardToLocalPosition(targetTile?.Position ?? target);
                float way = Math.Clamp(Eases.Apply(Ease.InOutQuart, time / HomingFlightTime), 0, 1);
                homingBomb.Transform.Position = start + (aim - start) * way;
                await Wait.NextFrame();
                if (!IsFlying()) return;
            }
            await animator.WaitForEndAsync(Bomb_TileViewArchetype.RaiseAnimStateId, cancel);
            if (!IsFlying()) return;
            Repick();
            await MoveOnto(homingBomb, board.BoardToLocalPosition(target), cancel);
            if (!IsFlying()) return;

            animator.SetBool(Bomb_TileViewArchetype.RaisedAnimPropId, false);
            await animator.WaitForEndAsync(Bomb_TileViewArchetype.ExplodeAnimStateId, cancel);
            if (!IsFlying()) return;
            Repick();
            await MoveOnto(homingBomb, board.BoardToLocalPosition(target), cancel);
            if (!IsFlying()) return;

            SpawnPFX(Match3PFXType.HomingBomb, target, 0);
            animator.SetBool(Bomb_TileViewArchetype.ExplodedAnimPropId, true);
            hasHit = true;
        }
        finally
        {
            if (!hasHit) ReleaseHomingBomb(homingBomb);
        }
        FadeOutHoimingBomb(animator!, homingBomb, cancel).Forget();
    }

    public async Task FadeOutHoimingBomb(Animator bombAnimator, SceneObject bomb, CancellationToken cancel)
    {
        try { await bombAnimator.WaitForEndAsync(Bomb_TileViewArchetype.OffAnimStateId, cancel); }
        finally { ReleaseHomingBomb(bomb); }
    }

    /// <summary>Moves the rest of the way if the target has changed or moved.</summary>
    static async Task MoveOnto(SceneObject bomb, Vector3 target, CancellationToken cancel)
    {
        if (Vector3.Distance(bomb.Transform.Position, target) <= HomingTolerance) return;
        try { await bomb.Transform.TweenPosition(target, HomingCorrectionTime).WithEase(Ease.InOutQuad).Wait(cancel); }
        catch (OperationCanceledException) { return; }
        if (bomb != null) bomb.Transform.Position = target;
    }

    Larkspur.Widgets.SceneObjectRecycler HomingBombs => homingBombRecycler ?? throw new InvalidCastException("homingBombRecycler is null");

    /// <summary>Reclaims bombs that are still there when the board is at rest, as no flight needs them any more.</summary>
    void ReclaimStrayHomingBombs()
    {
        if (Board is null || match3Service.BoardController is not { BoardState.AtRest: true } || HomingBombActiveOnBoard
            || !HomingBombs.AnyActive)
        {
            noHomingBombFoundFirstFrame = null;
            return;
        }
        noHomingBombFoundFirstFrame ??= Clock.Frame;
        if (Clock.Frame - noHomingBombFoundFirstFrame < StrayBombFrames) return;
        EngineLog.Error("Cleaning up homing bombs that have not been properly released.");
        HomingBombs.ReleaseAll();
    }
}
