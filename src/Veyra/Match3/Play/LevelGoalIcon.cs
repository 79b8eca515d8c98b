using System.Globalization;
using System.Numerics;
using Larkspur.Utilities;

namespace Veyra.Match3;

/// <summary>One thing that a level asks for, and how many are missing.</summary>
public sealed class LevelGoalIcon : BaseBehaviour
{
    const float PulseScale = 0.18f, PulseSeconds = 0.28f;

    [Authored] Image picture = null!;
    [Authored] Label count = null!;
    [Authored] SceneObject tick = null!;

    int arrived;
    Tween pulse;

    /// <summary>Pieces that have set off.</summary>
    [NotAuthored] public int Reserved { get; set; }

    public GoalTarget? Target { get; private set; }

    public bool IsComplete => Target is null || arrived >= Target.TargetCount;

    public void Show(GoalTarget _target, ViewLibrary _viewLibrary)
    {
        Target = _target;
        arrived = Reserved = Math.Min(_target.CurrentCount, _target.TargetCount);
        picture.Sprite = _target.TargetObject.GetIcon(_viewLibrary);
        ShowCount();
    }

    public void CountOne()
    {
        arrived++;
        ShowCount();
    }

    public void Pulse()
    {
        pulse.Complete();
        pulse = picture.Transform.PunchScale(new Vector3(PulseScale, PulseScale, 0), PulseSeconds, 2).WithOwner(this);
    }

    void ShowCount()
    {
        count.Text = Math.Max(0, Target!.TargetCount - arrived).ToString(CultureInfo.InvariantCulture);
        count.Object.SetActive(!IsComplete);
        tick.SetActive(IsComplete);
    }
}
