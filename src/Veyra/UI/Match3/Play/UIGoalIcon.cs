using System.Globalization;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.UI;

/// <summary>One of a level's goals. It counts the pieces that have arrived, not those still in the air.</summary>
public sealed class UIGoalIcon : BaseBehaviour
{
    const float PulseScale = 1.2f, PulseSeconds = 0.1f;

    /// <summary>Hits in quick succession add up, to this size at most.</summary>
    const float LargestPulse = 1.3f;

    [Authored] Image? icon;
    [Authored] Label? collectedCount;
    [Authored] SceneObject? completedTick;

    /// <summary>Shows only the target when a goal is set, whatever has arrived.</summary>
    [Authored] bool showOnlyTotalCount;

    /// <summary>Shows how many are still missing.</summary>
    [Authored] bool showCountDown;

    /// <summary>What the label shows.</summary>
    int previousTargetCount, previousCurrentCount;

    /// <summary>Pieces that have arrived or are on their way.</summary>
    int internalCount;

    TweenSequence? pulseTween;

    public GoalTarget? GoalTarget { get; private set; }

    public int DisplayedCount { get; private set; }

    public void SetGoalTarget(GoalTarget target, bool refreshTextOnly)
    {
        GoalTarget = target;
        DisplayedCount = Math.Min(target.CurrentCount, target.TargetCount);
        if (!refreshTextOnly && icon != null) icon.Sprite = target.TargetObject.GetIcon(Service.Get<Match3Service>().ViewLibrary);
        if (target.CurrentCount != previousCurrentCount || target.TargetCount != previousTargetCount)
        {
            previousCurrentCount = internalCount = target.CurrentCount;
            previousTargetCount = target.TargetCount;
            Write(showOnlyTotalCount ? Text(previousTargetCount) : CountText(Math.Min(previousCurrentCount, previousTargetCount)));
        }
        completedTick.OrNull()?.SetActive(target.TargetAccomplished);
    }

    /// <summary>Shows how many have arrived so far.</summary>
    public void RefreshCountUI()
    {
        if (GoalTarget is null || collectedCount == null) return;
        DisplayedCount = Math.Min(previousCurrentCount, GoalTarget.TargetCount);
        Write(CountText(DisplayedCount));
        completedTick.OrNull()?.SetActive(previousCurrentCount >= GoalTarget.TargetCount);
        EventManager.Fire(this, new GoalCounterUpdatedEvent());
    }

    /// <summary>Counts a piece that has arrived.</summary>
    public void IncrementCount()
    {
        previousCurrentCount++;
        RefreshCountUI();
    }

    /// <summary>Counts a piece that has set off.</summary>
    /// <returns>How many have set off, including those that have arrived.</returns>
    public int IncrementCountInternal() => ++internalCount;

    public void OverrideCount(int newCount)
    {
        previousCurrentCount = internalCount = newCount;
        RefreshCountUI();
    }

    public System.Numerics.Vector3 GetGoalIconPosition() => (icon != null ? icon.Transform : Transform).Position;

    public void PulseGoalIcon()
    {
        if (icon == null) return;
        pulseTween?.Kill();
        var target = icon.Transform;
        var pulse = new TweenSequence();
        pulse.Insert(0, target.TweenScale(Math.Min(PulseScale * target.LocalScale.X, LargestPulse), PulseSeconds).WithEase(Ease.OutQuart));
        pulse.Insert(PulseSeconds, target.TweenScale(1, PulseSeconds).WithEase(Ease.InQuart));
        pulse.InsertCallback(2 * PulseSeconds, () => pulseTween = null);
        pulseTween = pulse;
    }

    protected override void OnDisable()
    {
        pulseTween?.Complete();
        pulseTween = null;
    }

    string CountText(int shown)
    {
        if (!showCountDown) return string.Create(CultureInfo.InvariantCulture, $"{shown}/{previousTargetCount}");
        return shown == previousTargetCount ? "" : Text(previousTargetCount - shown);
    }

    static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);

    void Write(string text)
    {
        if (collectedCount != null) collectedCount.Text = text;
    }
}
