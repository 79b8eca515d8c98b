using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>Where rockets are launched. Its animation says where they begin; then they fly on by themselves, and come back for the next launch.</summary>
public sealed class RocketLaunchPFX : BaseBehaviour
{
    [Authored] SpriteRenderer? rootBombSpriteRenderer;
    [Authored] SceneObject? leftPen, rightPen, topPen, bottomPen;
    [Authored] Animator? animator;

    public SceneObject LeftPen => Pen(leftPen, nameof(leftPen));
    public SceneObject RightPen => Pen(rightPen, nameof(rightPen));
    public SceneObject TopPen => Pen(topPen, nameof(topPen));
    public SceneObject BottomPen => Pen(bottomPen, nameof(bottomPen));

    public Animator Animator => animator ??= GetComponent<Animator>() ?? throw new InvalidOperationException($"Animator missing from {Object.Name}");

    /// <summary>In seconds.</summary>
    public float LaunchAnimationTime => Animator.CurrentState.Length;

    /// <summary>Plays the launch from its beginning.</summary>
    public void PlayAnimator()
    {
        Animator.Enabled = true;
        Animator.Play(Animator.CurrentState.NameHash);
        Animator.Settle();
    }

    /// <summary>Leaves the rockets to whoever flies them.</summary>
    public void StopAnimator() => Animator.Enabled = false;

    /// <summary>Shows the bomb that launches the rockets.</summary>
    public void MatchSprite(SceneObject_TileViewData _view)
    {
        if (rootBombSpriteRenderer == null) throw new InvalidOperationException($"rootBombSpriteRenderer not set on {Object.Name}");
        if (_view.SceneObject.OrNull()?.GetComponentInChildren<SpriteRenderer>(includeInactive: true) is not { } bomb) return;
        (rootBombSpriteRenderer.Sprite, rootBombSpriteRenderer.FlipX, rootBombSpriteRenderer.FlipY) = (bomb.Sprite, bomb.FlipX, bomb.FlipY);
    }

    SceneObject Pen(SceneObject? pen, string name) => pen != null ? pen : throw new InvalidOperationException($"{name} has not been set on {Object.Name}");
}
