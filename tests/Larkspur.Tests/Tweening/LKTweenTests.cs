using System.Numerics;
using Engine;
using Larkspur.Tweening;

namespace Larkspur.Tests.Tweening;

public sealed class LKTweenTests : LarkspurTest
{
    Vector3 value;

    TweenHandle Start(float seconds) => LKTween.To(() => value, v => value = v, new(8, 0, 0), seconds);

    [Fact]
    public void A_tween_runs_evenly_and_its_slot_is_reused_without_reviving_its_handle()
    {
        var first = Start(1);
        Step(3);
        Assert.Equal(6, value.X, 4);
        Step(2);
        Assert.Equal(8, value.X);
        Assert.False(LKTween.IsAlive(first));

        var second = Start(1);
        Assert.Equal(new TweenHandle(0, 2), second);
        Assert.False(LKTween.IsAlive(first));
        Assert.True(LKTween.IsAlive(second));
        Assert.False(LKTween.IsAlive(new(7, 1)));
    }

    [Fact]
    public void New_tweens_can_start_while_others_are_being_updated()
    {
        var begun = new List<TweenHandle>();
        var first = Start(1);
        LKTween.Tweens[first.Index].OnStartCallback = () => { for (int i = 0; i < 200; i++) begun.Add(Start(0)); };
        Step(2);
        Assert.Equal(200, begun.Count);
        Assert.Equal(0.5f, LKTween.Tweens[first.Index].CurrentTime);
        Assert.DoesNotContain(begun, LKTween.IsAlive);
    }

    [Fact]
    public void A_sequence_starts_its_tweens_at_their_set_times()
    {
        _ = Start(0);
        var child = Start(1);
        LKTween.Tweens[child.Index].IsPaused = true;
        LKTween.Tweens[child.Index].SequenceTweenStartTime = 0.5f;
        var parent = LKTween.CreateNewTween();
        ref var sequence = ref LKTween.Tweens[parent.Index];
        (sequence.Duration, sequence.SequenceStartIndex, sequence.SequenceEndIndex) = (2, child.Index, child.Index);
        Step(2);
        Assert.Equal(0, LKTween.Tweens[child.Index].CurrentTime);
        Step(2);
        Assert.Equal(0.5f, LKTween.Tweens[child.Index].CurrentTime);
    }

    [Theory]
    [InlineData(Ease.AnimationCurve, "Easing curve has not been set on this tween")]
    [InlineData(Ease.Custom, "Easing callback has not been set on this tween")]
    [InlineData((Ease)33, "Invalid easing enum: 33")]
    public void An_invalid_ease_or_one_without_its_curve_is_refused(Ease ease, string message) =>
        Assert.Equal(message, Assert.Throws<InvalidOperationException>(() => new LKTween.Tween { Easing = ease }.EaseAmount(0.5f)).Message);

    [Theory]
    [InlineData(Ease.Unset, 0.3f, 0.3f)]
    [InlineData(Ease.Snap, 0.5f, 0)]
    [InlineData(Ease.InExpo, 0, 0.0009765625f)]
    [InlineData(Ease.OutExpo, 1, 0.9990234375f)]
    [InlineData(Ease.OutElastic, 0.0001f, 0.1344f)]
    [InlineData(Ease.InOutElastic, 0.4999f, 0.4914f)]
    [InlineData(Ease.InOutBack, 0.49999f, 0.7974f)]
    [InlineData(Ease.InOutBack, 0.5f, 0.5f)]
    [InlineData(Ease.OutBounce, 0.5f, 0.765625f)]
    public void Ease_curves_return_their_reference_values(Ease ease, float progress, float expected) =>
        Assert.Equal(expected, new LKTween.Tween { Easing = ease }.EaseAmount(progress), 2e-3f);
}
