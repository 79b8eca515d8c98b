using System.Numerics;

namespace Engine.Tests;

public sealed class TweenTests : EngineTest
{
    readonly List<string> calls = [];
    float value;

    Tween ValueTo(float end, float seconds) => Tween.To(() => value, v => value = v, end, seconds).WithEase(Ease.Linear);

    [Fact]
    public void A_delayed_tween_starts_from_the_current_value_and_completes_once()
    {
        var tween = ValueTo(10, 1).WithDelay(0.5f).OnComplete(() => calls.Add("complete")).OnKill(() => calls.Add("kill"));
        Step();
        value = 2;
        Step(3);
        Assert.Equal(6, value, 4);
        Step(4);
        Assert.Equal(10, value);
        Assert.False(tween.IsActive);
        tween.Kill();
        tween.Complete();
        Assert.Equal(["complete"], calls);
    }

    [Fact]
    public void A_killed_tween_stays_where_it_is_and_its_handle_never_controls_another()
    {
        var first = ValueTo(10, 1).OnComplete(() => calls.Add("complete")).OnKill(() => calls.Add("kill"));
        Step();
        first.Kill();
        Step(2);
        Assert.Equal(2.5f, value, 4);
        Assert.Equal(["kill"], calls);

        var second = ValueTo(0, 1);         // reuses the first one's memory
        first.Complete();
        first.Kill();
        Assert.True(second.IsActive);
        Assert.Throws<InvalidOperationException>(() => first.OnComplete(() => { }));
    }

    [Fact]
    public void Each_tween_follows_its_own_clock()
    {
        var values = new float[4];
        Tween Clocked(int i) => Tween.To(() => values[i], v => values[i] = v, 1, 1).WithEase(Ease.Linear);
        Clocked(0);
        Clocked(1).WithUnscaledTime();
        Clocked(2).WithManualSteps();
        Clocked(3).WithManualSteps(unscaled: true);
        Clock.TimeScale = 0.5f;
        Step();
        Tween.StepManually(0.25f, 0.5f);
        Assert.Equal([0.125f, 0.25f, 0.25f, 0.5f], values);
    }

    [Fact]
    public void A_sequence_runs_its_parts_in_order_even_in_one_long_step()
    {
        var position = 0f;
        TweenSequence Teleport() => new TweenSequence()
            .Append(ValueTo(0, 0.5f).OnComplete(() => calls.Add("gone")))
            .AppendCallback(() => { position = 5; calls.Add($"moved at {value}"); })
            .Append(ValueTo(1, 0.5f))
            .InsertCallback(0.75f, () => calls.Add($"back at {value}"));
        string[] expected = ["gone", "moved at 0", "back at 0.5", "end"];

        value = 1;
        Teleport().OnComplete(() => calls.Add("end"));
        Step(4);
        Assert.Equal(expected, calls);

        calls.Clear();
        position = 0;
        var tween = Teleport().OnComplete(() => calls.Add("end"));
        tween.Complete();
        Assert.Equal(expected, calls);
        Assert.Equal((1, 5), (value, position));
        Assert.False(tween.IsActive);
    }

    [Fact]
    public void A_sequence_may_restart_itself_from_its_last_callback()
    {
        var sequence = new TweenSequence();
        sequence.InsertCallback(0, () => calls.Add("start")).InsertCallback(0.5f, sequence.Restart);
        sequence.OnComplete(() => calls.Add("complete"));
        Step(7);
        Assert.Equal(["start", "start", "start", "start"], calls);
        sequence.Kill();
        Step();
        Assert.Equal(4, calls.Count);
    }

    [Fact]
    public void A_callback_can_kill_its_own_sequence()
    {
        var sequence = new TweenSequence();
        sequence.Append(ValueTo(1, 0.5f)).AppendCallback(() => sequence.Kill()).AppendCallback(() => calls.Add("never"));
        sequence.OnComplete(() => calls.Add("never"));
        Step(4);
        Assert.Empty(calls);
        Assert.Equal(1, value);
    }

    [Theory]
    [InlineData(2, false, 1.25f, 0.25f)]
    [InlineData(2, true, 1.25f, 0.75f)]
    [InlineData(2, true, 2, 0)]
    [InlineData(-1, true, 20.5f, 0.5f)]
    public void A_looping_tween_starts_over_or_runs_back_and_forth(int count, bool backAndForth, float after, float expected)
    {
        ValueTo(1, 1).WithLoops(count, backAndForth);
        Step((int)(after * 4));
        Assert.Equal(expected, value, 3);
    }

    [Fact]
    public void Completing_a_looping_tween_sets_its_final_value()
    {
        ValueTo(1, 1).WithLoops(2, backAndForth: true).Complete();
        Assert.Equal(0, value);
        ValueTo(1, 1).WithLoops().Complete();
        Assert.Equal(1, value);
    }

    [Fact]
    public void Cancelling_an_awaited_tween_kills_it_and_throws()
    {
        using var stop = new CancellationTokenSource();
        async Task Walk()
        {
            await ValueTo(1, 0.5f);
            calls.Add($"first {value}");
            try { await ValueTo(2, 1).OnKill(() => calls.Add("kill")).Wait(stop.Token); }
            catch (OperationCanceledException) { calls.Add("cancelled"); }
        }
        Walk().Forget();
        Step(4);
        stop.Cancel();
        Step(2);
        Assert.Equal(["first 1", "kill", "cancelled"], calls);
        Assert.Equal(1.5f, value, 4);
    }

    [Fact]
    public void An_angle_tween_turns_the_shorter_way()
    {
        var turning = new SceneObject("turning").Transform;
        turning.LocalAngles = new(0, 0, 350);
        turning.TweenLocalAngles(new(0, 0, 10), 1).WithEase(Ease.Linear);
        Step(2);
        Assert.Equal(360, turning.LocalAngles.Z, 2);
        EngineObject.Destroy(turning.Object);
        Step(4);
        Assert.Empty(Log);
    }

    [Fact]
    public void A_scale_punch_springs_back_to_the_original_scale()
    {
        var thing = new SceneObject("thing").Transform;
        thing.PunchScale(new(0, -0.5f, 0), 0.4f, vibrato: 2);
        var heights = new List<float>();
        for (int i = 0; i < 40; i++) { Step(1, 0.0101f); heights.Add(thing.LocalScale.Y); }
        Assert.InRange(heights.Min(), 0.5f, 0.51f);
        Assert.InRange(heights.Max(), 1.2f, 1.26f);
        Assert.Equal(Vector3.One, thing.LocalScale);
    }

    [Fact]
    public void A_failing_tween_is_reported_and_the_others_keep_running()
    {
        Tween.To(() => 0f, _ => throw new InvalidOperationException("broken"), 1, 1);
        ValueTo(1, 0.25f);
        Step(2);
        Assert.Equal(1, value);
        Assert.Single(Log, line => line.Message.Contains("broken"));
    }

    [Fact]
    public void Running_tweens_allocate_nothing()
    {
        for (int i = 0; i < 10; i++) ValueTo(i, 1).WithLoops();
        new TweenSequence().Append(ValueTo(1, 1)).Append(ValueTo(2, 1)).OnComplete(() => { }).WithLoops();
        Step(100);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Step(100);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    public static TheoryData<Ease> AllEases => [.. Enum.GetValues<Ease>().Where(e => e < Ease.AnimationCurve)];

    [Theory, MemberData(nameof(AllEases))]
    public void Every_ease_leads_smoothly_from_start_to_end(Ease ease)
    {
        ValueTo(1, 1).WithEase(ease);
        float last = 0, largest = 0;
        for (int i = 0; i < 250; i++)
        {
            Step(1, 0.00402f);
            largest = MathF.Max(largest, MathF.Abs(value - last));
            last = value;
        }
        Assert.Equal(1, value);
        if (ease != Ease.Snap) Assert.InRange(largest, 0, 0.1f);
    }
}
