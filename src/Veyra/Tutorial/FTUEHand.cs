using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;

namespace Veyra.Tutorial;

/// <summary>Marks what the hand should point at within something larger.</summary>
public sealed class FTUEHandTarget : Component;

/// <summary>The pointing hand in lessons. It comes from the side that has room, and stays at the edge of its target.</summary>
public sealed class FTUEHand : Component
{
    public enum Gesture { None, Point, Tap, DoubleTap, SwipeUp, SwipeDown, SwipeLeft, SwipeRight, HandSide }

    const string TapClip = "ANM_FTUEHand_Tap";
    const int MillisecondsBeforeFirstTap = 2000;

    /// <summary>How much of the screen the hand needs below and to the right of its fingertip.</summary>
    const float RoomBelow = 0.26f, RoomAtRight = 0.16f;

    /// <summary>How far the fingertip is from the target's centre, where 1 is its edge.</summary>
    const float PointingReach = 0.85f, TappingReach = 0.4f;

    /// <summary>In canvas units.</summary>
    const float BesideArrow = 30;

    static readonly int HandAnimIndexPropId = Animator.Hash("HandAnimIndex");

    [Authored] Animator animator = null!;

    /// <summary>Rotates around the fingertip.</summary>
    [Authored] Transform wrist = null!;

    RectTransform? target;
    Vector2 offset;

    [NotAuthored] public Gesture CurrentGesture { get; private set; }

    /// <summary>The area of the world that it points at.</summary>
    public Rectangle Area { get; private set; }

    public bool IsShown => animator.Object.ActiveInHierarchy;

    /// <summary>Points at an interface element, and follows it.</summary>
    /// <param name="offset">In world units.</param>
    public void ShowOnTarget(RectTransform targetRT, Gesture handGesture, Vector2 offset = default)
    {
        (target, this.offset) = (targetRT, offset);
        PlayAnimation(handGesture);
    }

    /// <summary>Points at a fixed area of the world.</summary>
    public void ShowOnTarget(Rectangle target, Gesture handGesture)
    {
        (this.target, Area, offset) = (null, target, Vector2.Zero);
        PlayAnimation(handGesture);
    }

    /// <summary>Taps one target after another, for as long as a lesson runs.</summary>
    public async Task ShowTapGestureAcrossMultipleTargets(
        IReadOnlyList<RectTransform> targets, int waitBetweenTargetsTime, CancellationToken cancellationToken)
    {
        Hide();
        await Wait.Milliseconds(MillisecondsBeforeFirstTap, cancellationToken);
        for (int next = 0; Service.Get<IFTUEService>().FTUEActive; next = (next + 1) % targets.Count)
        {
            ShowOnTarget(targets[next], Gesture.Tap);
            animator.Play(TapClip);
            await PlayHandAnimOnceOnly(GetAnimationTime(TapClip) * 1000, cancellationToken);
            await Wait.Milliseconds(waitBetweenTargetsTime, cancellationToken);
        }
    }

    /// <summary>For artists: plays the gestures at one point in the world.</summary>
    public async Task TestRunHandAnimations(Vector3 targetPosition, int delayInSeconds)
    {
        for (var gesture = Gesture.Point; gesture <= Gesture.SwipeRight; gesture++)
        {
            ShowOnTarget(new Rectangle(targetPosition.X, targetPosition.Y, 0, 0), gesture);
            await Wait.Milliseconds(delayInSeconds * 1000, Lifetime);
        }
    }

    /// <summary>Plays the gesture for this many milliseconds, then freezes the hand.</summary>
    public async Task PlayHandAnimOnceOnly(float animationTime, CancellationToken cancellationToken)
    {
        TogglePlayingCurrentAnimation(true);
        await Wait.Milliseconds((int)animationTime, cancellationToken);
        TogglePlayingCurrentAnimation(false);
    }

    public void PlayAnimation(Gesture handGesture)
    {
        CurrentGesture = handGesture;
        animator.Object.SetActive(false);       // restarts it, at rest
        animator.Object.SetActive(CurrentGesture != Gesture.None);
        TogglePlayingCurrentAnimation(true);
        Place();
    }

    public void TogglePlayingCurrentAnimation(bool startPlaying) => animator.Speed = startPlaying ? 1 : 0;

    /// <summary>In seconds; 0 if there is no such clip.</summary>
    public float GetAnimationTime(string animationName) =>
        animator.Controller?.Clips.FirstOrDefault(clip => clip.Name == animationName)?.Length ?? 0;

    public void Hide() => ShowOnTarget(default(Rectangle), Gesture.None);

    public FTUEHandTarget? TryFindTargetInChildren(SceneObject parent) => parent.GetComponentInChildren<FTUEHandTarget>();

    protected override void OnEnable() => Place();

    protected override void LateUpdate() => Place();

    void Place()
    {
        if (!IsShown || Camera.Main is not { } camera) return;
        animator.SetInteger(HandAnimIndexPropId, (int)CurrentGesture);
        if (target is { Object.IsDestroyed: false }) Area = PNL_Darkenator.WorldArea(target);
        var onScreen = camera.WorldToViewport(new(Area.Center.X, Area.Bottom, 0));
        var side = new Vector2(onScreen.X > 1 - RoomAtRight ? -1 : 1, onScreen.Y < RoomBelow ? 1 : -1);
        float reach = CurrentGesture switch
        {
            Gesture.Point or Gesture.HandSide => PointingReach,
            Gesture.Tap or Gesture.DoubleTap => TappingReach,
            _ => 0,
        };
        // At 0, the finger points up. For a swipe along a column, the hand comes from the side, so that it covers neither square.
        float turn = CurrentGesture switch
        {
            Gesture.SwipeDown => 120,
            Gesture.SwipeUp => 60,
            Gesture.HandSide => 80,
            _ => side.Y > 0 ? 135 : 35,
        };
        if (CurrentGesture == Gesture.HandSide) side.Y = 0;
        wrist.LocalPosition = new(CurrentGesture is Gesture.SwipeUp or Gesture.SwipeDown ? side.X * BesideArrow : 0, 0, 0);
        wrist.LocalRotation = side.X * turn;
        wrist.LocalScale = new(side.X, 1, 1);
        Transform.Position = new(Area.Center + offset + side * reach * Area.Size / 2, Transform.Position.Z);
    }
}
