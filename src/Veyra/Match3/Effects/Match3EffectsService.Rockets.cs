using System.Numerics;
using Larkspur.Utilities;
using Larkspur.Widgets;
using static Veyra.Match3.DirectionUtils;

namespace Veyra.Match3;

// Rockets fly along rows and columns, until they have left the screen or something stops them.
partial class Match3EffectsService
{
    /// <summary>How far a rocket flies past the edge of the board, in cells.</summary>
    const int WayOut = 10;

    /// <summary>Two rockets clear a row or a column.</summary>
    public Task SpawnDuelRockets(bool horizontal, Int2 startPosition, CancellationToken cancel) =>
        Launch(duelRocketRecycler ?? throw new InvalidOperationException("duelRocketRecycler is null"), startPosition,
            horizontal ? 0 : -90, null, launch => horizontal
            ? [SpawnRocketPFX(startPosition, Right, launch.RightPen, cancel),
               SpawnRocketPFX(startPosition, Left, launch.LeftPen, cancel)]
            : [SpawnRocketPFX(startPosition, Down, launch.RightPen, cancel),
                SpawnRocketPFX(startPosition, Up, launch.LeftPen, cancel)], cancel);

    /// <summary>Four rockets clear a row and a column.</summary>
    /// <param name="tileViewData">The bomb that launches them.</param>
    public Task SpawnQuadRockets(Int2 startPosition, SceneObject_TileViewData tileViewData, CancellationToken cancel) =>
        Launch(quadRocketRecycler ?? throw new InvalidOperationException("quadRocketRecycler is null"), startPosition, 0, tileViewData,
            launch =>
        [
            SpawnRocketPFX(startPosition, Up, launch.TopPen, cancel), SpawnRocketPFX(startPosition, Down, launch.BottomPen, cancel),
            SpawnRocketPFX(startPosition, Right, launch.RightPen, cancel), SpawnRocketPFX(startPosition, Left, launch.LeftPen, cancel),
        ], cancel);

    async Task Launch(SceneObjectRecycler recycler, Int2 position, float turn, SceneObject_TileViewData? bomb,
        Func<RocketLaunchPFX, Task[]> fly, CancellationToken cancel)
    {
        if (Board is not { } board) return;
        var pad = recycler.GetNew();
        try
        {
            pad.Transform.Position = board.BoardToLocalPosition(position);
            pad.Transform.LocalRotation = turn;
            var launch = pad.GetComponent<RocketLaunchPFX>()
                ?? throw new InvalidOperationException($"{pad.Name} is missing RocketLaunchPFX component");
            if (bomb is not null) launch.MatchSprite(bomb);
            launch.PlayAnimator();
            await Wait.Seconds(launch.LaunchAnimationTime, cancel);
            if (launch == null || cancel.IsCancellationRequested) return;
            launch.StopAnimator();
            await Task.WhenAll(fly(launch));
        }
        finally { recycler.Release(pad); }
    }

    /// <summary>Flies one rocket from a square as far as it gets, and waits until its trail is gone.</summary>
    /// <param name="penRocket">The rocket, which flies from where it is; null takes one from the pool.</param>
    public async Task SpawnRocketPFX(Int2 startPosition, Int2 direction, SceneObject? penRocket, CancellationToken cancel)
    {
        if (Board is not { } board || match3Service.BoardController is not { } controller) return;
        var start = board.BoardToLocalPosition(startPosition);
        var end = board.BoardToLocalPosition(FindRocketEnd(controller.BoardState, startPosition, direction));
        float distance = Vector3.Distance(start, end);
        var recycler = penRocket == null ? PFXRecycler(Match3PFXType.Rocket) : null;
        var rocket = penRocket != null ? penRocket : recycler!.GetNew();
        try
        {
            if (recycler is null) end += rocket.Transform.Position - start;     // parallel to the row, from where it stands
            else
            {
                rocket.Transform.LocalPosition = start;
                rocket.Transform.LocalRotation = MathF.Atan2(-direction.Y, direction.X) * (180 / MathF.PI);
            }
            var picture = rocket.GetComponentInChildren<SpriteRenderer>(includeInactive: true);
            if (picture != null) picture.Enabled = true;
            var fire = rocket.GetComponentInChildren<ParticleSystem>(includeInactive: true)
                ?? throw new InvalidOperationException($"No particle system found on {rocket.Name}");
            fire.Object.SetActive(true);
            fire.StartLifetime = distance / fire.StartSpeed.Max;
            fire.SetEmission(true);

            float seconds = distance / ViewLibrary.AnimationSettings.RowBombSpreadAnimationSpeed;
            try { await rocket.Transform.TweenPosition(end with { Z = 0 }, seconds).WithEase(Ease.InQuad).Wait(cancel); }
            catch (OperationCanceledException) { return; }
            if (rocket == null || fire == null) return;
            if (fire.SubEmitters.Count > 0) fire.TriggerSubEmitter(0);
            if (picture != null) picture.Enabled = false;
            fire.SetEmission(false);
            while (!cancel.IsCancellationRequested && fire != null && fire.IsAlive()) await Wait.NextFrame();
        }
        finally { recycler?.Release(rocket); }
    }

    /// <summary>The square of the piece that stops it, or one far outside the board.</summary>
    static Int2 FindRocketEnd(BoardState board, Int2 start, Int2 direction)
    {
        var end = start + direction;
        for (; board.Positioning.IsInsideBoard(end); end += direction)
            if (!BombDamage.PropogateDamage(board.Tiles[end])) return end;
        return end + direction * WayOut;
    }
}

/// <summary>
/// The launch pad of rockets. Its animation sets their starting positions; after that they fly on their own, and return for the
/// next launch.
/// </summary>
public sealed class RocketLaunchPFX : BaseBehaviour
{
    [Authored] SpriteRenderer? rootBombSpriteRenderer;
    [Authored] SceneObject? leftPen, rightPen, topPen, bottomPen;
    [Authored] Animator? animator;

    public SceneObject LeftPen => Pen(leftPen, nameof(leftPen));
    public SceneObject RightPen => Pen(rightPen, nameof(rightPen));
    public SceneObject TopPen => Pen(topPen, nameof(topPen));
    public SceneObject BottomPen => Pen(bottomPen, nameof(bottomPen));

    public Animator Animator =>
        animator ??= GetComponent<Animator>() ?? throw new InvalidOperationException($"Animator missing from {Object.Name}");

    /// <summary>In seconds.</summary>
    public float LaunchAnimationTime => Animator.CurrentState.Length;

    /// <summary>Plays the launch from its beginning.</summary>
    public void PlayAnimator()
    {
        Animator.Enabled = true;
        Animator.Play(Animator.CurrentState.NameHash);
        Animator.Settle();
    }

    /// <summary>Stops the animation, so that code can move the rockets.</summary>
    public void StopAnimator() => Animator.Enabled = false;

    /// <summary>Shows the bomb that launches the rockets.</summary>
    public void MatchSprite(SceneObject_TileViewData view)
    {
        if (rootBombSpriteRenderer == null) throw new InvalidOperationException($"rootBombSpriteRenderer not set on {Object.Name}");
        if (view.SceneObject.OrNull()?.GetComponentInChildren<SpriteRenderer>(includeInactive: true) is not { } bomb) return;
        (rootBombSpriteRenderer.Sprite, rootBombSpriteRenderer.FlipX, rootBombSpriteRenderer.FlipY) = (bomb.Sprite, bomb.FlipX, bomb.FlipY);
    }

    SceneObject Pen(SceneObject? pen, string name) =>
        pen != null ? pen : throw new InvalidOperationException($"{name} has not been set on {Object.Name}");
}
