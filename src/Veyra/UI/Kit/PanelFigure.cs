using Larkspur.GameFramework;
using Veyra.CharacterCreator;

namespace Veyra.UI;

/// <summary>
/// A figure that stands on a screen while it is open: the head at the top of this rectangle, the rest as far down as it reaches.
/// </summary>
[NeedsRect]
public sealed class PanelFigure : CharacterSpot
{
    /// <summary>From the soles to the crown, in units of the figure's pictures.</summary>
    const float FigureHeight = 1300;

    /// <summary>Empty means the player.</summary>
    [Authored] string actor = "";

    [Authored] float scale = 1;
    [Authored] bool facesLeft;

    /// <summary>The gesture is played once as the figure appears; the mood stays.</summary>
    [Authored] string gesture = "", mood = "";

    (string Bone, float Degrees)? bend;

    /// <summary>Does nothing before the figure is there.</summary>
    public void Play(string gesture)
    {
        if (gesture.Length > 0) Character?.PlayOneShotAnimation(Character.AnimationPath(gesture));
    }

    /// <summary>Rotates a bone by this many degrees on top of the pose, as long as the figure is shown.</summary>
    public void Bend(string bone, float degrees)
    {
        bend = (bone, degrees);
        if (Character.OrNull()?.SkeletonAnimation.Skeleton is { } skeleton) skeleton.Bends[skeleton.Data.Rig.IndexOfBone(bone)] = degrees;
    }

    protected override void OnEnable()
    {
        if (Service.TryGet<CharacterPoolService>() is not null) Appear().Forget();
    }

    protected override void OnDisable()
    {
        if (bend is var (bone, _)) Bend(bone, 0);
        Clear();
    }

    async Task Appear()
    {
        if (await Show(actor, mood) is not { } lent) return;
        (lent.Transform.LocalPosition, lent.Transform.LocalScale) = (new(0, Object.Rect!.Rect.Top - FigureHeight * scale, 0), new(scale));
        if (facesLeft) lent.FlipCharacterHorizontally();
        if (bend is var (bone, degrees)) Bend(bone, degrees);
        Play(gesture);
    }
}
