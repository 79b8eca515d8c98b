using Engine;

namespace Larkspur.Widgets;

/// <summary>A curve that several things share.</summary>
public sealed class SavedAnimCurve : SettingsAsset
{
    public AnimationCurve curve = AnimationCurve.Linear(0, 0, 1, 1);
    public float averageValue;

    public float Evaluate(float time) => curve.Evaluate(time);

    public bool IsTimePastEnd(float time) => time > curve.EndTime;
}
