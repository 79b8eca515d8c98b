using System.Numerics;
using Engine;

namespace Larkspur.Tweening;

/// <summary>An authored movement: which object below a root moves, how, for how long, after which delay and how evenly.</summary>
public sealed partial class TweenData
{
    public string tweenName = "";

    /// <summary>Names below the root, joined by slashes; blank for the root itself.</summary>
    public string targetPath = "";

    public AnimationType animationType;
    public float duration = 1;
    public float delay;
    public Ease easing = Ease.InOutQuad;

    /// <summary>Used where <see cref="easing"/> is <see cref="Ease.AnimationCurve"/>.</summary>
    public AnimationCurve easingCurve = AnimationCurve.Linear(0, 0, 1, 1);

    /// <summary>Lets a sequence start over at its end.</summary>
    public bool loop;

    /// <summary>Start and end; kinds with a single number use x.</summary>
    public Vector3 from, to = Vector3.One;

    public List<ChildTween> childTweens = [];
    public List<Group> groups = [];

    Tween currentTween;
    string? targetOverride;
    float durationOverride = -1, delayOverride = -1;

    /// <summary>Raised when a play reaches its end; a stopped one doesn't.</summary>
    public event Action? OnComplete;

    public bool IsAnimating { get; private set; }

    /// <summary>What <see cref="AnimationType.Custom"/> plays.</summary>
    [NotAuthored] public Tween customTween { get; set; }

    /// <summary>Seconds to the end, delay included.</summary>
    public float Duration => GetDuration(addDelay: true);

    /// <summary>Replaces the target's path; null returns to it, an empty text means the root.</summary>
    public void SetTargetOverride(string? path) => targetOverride = path;

    public void SetDurationOverride(float seconds) => durationOverride = seconds;

    public void SetDelayOverride(float seconds) => delayOverride = seconds;

    public float GetDuration(bool addDelay)
    {
        float length = duration;
        if (animationType == AnimationType.Sequence)
        {
            length = 0;
            foreach (var child in childTweens)
            {
                var entry = child.Tween;
                float ownDelay = entry.OverrideDelay > 0 ? entry.OverrideDelay : entry.Tween.delay;
                float ownDuration = entry.OverrideDuration > 0 ? entry.OverrideDuration : entry.Tween.GetDuration(addDelay: false);
                length = MathF.Max(length, child.StartTime + ownDelay + ownDuration);
            }
        }
        return addDelay ? length + delay : length;
    }

    /// <exception cref="InvalidOperationException">There is nothing at the path.</exception>
    public Transform GetTarget(Transform root)
    {
        string path = targetOverride ?? targetPath;
        if (string.IsNullOrWhiteSpace(path)) return root;
        return root.Find(path) ?? throw new InvalidOperationException($"There is nothing at \"{path}\" below \"{root.Object.Name}\" for a tween to move.");
    }

    /// <summary>The same movement for somebody else; it isn't playing.</summary>
    public TweenData Clone()
    {
        var copy = (TweenData)MemberwiseClone();
        copy.childTweens = [.. childTweens.Select(c => new ChildTween { StartTime = c.StartTime, Tween = c.Tween.Clone() })];
        copy.currentTween = default;
        copy.IsAnimating = false;
        return copy;
    }
}
