using Engine;

namespace Larkspur.Widgets;

/// <summary>Starts an animation at a random position and speed, so that copies don't move in sync.</summary>
public sealed class AnimationStart : Component
{
    public Animator targetAnimator = null!;
    public string defaultAnimName = "";
    public float minNormStart, maxNormStart = 0.5f;
    public float minSpeed = 1, maxSpeed = 1;

    /// <summary>The parameters to set to true, and those to set to a random value within a range.</summary>
    public List<string> startBools = [];
    public List<AnimFloat> startFloats = [];

    protected override void OnEnable()
    {
        targetAnimator.Play(defaultAnimName, Chance.Range(minNormStart, maxNormStart));
        targetAnimator.Speed = Chance.Range(minSpeed, maxSpeed);
        foreach (var name in startBools) targetAnimator.SetBool(name, true);
        foreach (var parameter in startFloats)
            targetAnimator.SetFloat(parameter.name, Chance.Range(parameter.minValue, parameter.maxValue));
    }

    public sealed class AnimFloat
    {
        public string name = "";
        public float minValue, maxValue;
    }
}

/// <summary>A curve that several components share.</summary>
public sealed class SavedAnimCurve : SettingsAsset
{
    public AnimationCurve curve = AnimationCurve.Linear(0, 0, 1, 1);
    public float averageValue;

    public float Evaluate(float time) => curve.Evaluate(time);

    public bool IsTimePastEnd(float time) => time > curve.EndTime;
}
