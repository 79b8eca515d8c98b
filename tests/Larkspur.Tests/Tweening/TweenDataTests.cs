using System.Numerics;
using Engine;
using Larkspur.Tweening;

namespace Larkspur.Tests.Tweening;

public sealed class TweenDataTests : LarkspurTest
{
    readonly List<string> calls = [];
    readonly SceneObject root, child;

    public TweenDataTests()
    {
        root = new("Root");
        child = new("Child", new SceneObject("Middle", root));
    }

    TweenData Move(AnimationType type, Vector3 from, Vector3 to, float duration = 1, string target = "")
    {
        var tween = new TweenData
        {
            animationType = type,
            from = from,
            to = to,
            duration = duration,
            easing = Ease.Linear,
            targetPath = target,
        };
        tween.OnComplete += () => calls.Add("complete");
        return tween;
    }

    [Theory]
    [InlineData(AnimationType.TranslateLocal, 2, 6, 2, 4, 6)]
    [InlineData(AnimationType.TranslateTo, 2, 6, 1, 3.5f, 6)]
    [InlineData(AnimationType.TranslateRelative, 2, 6, 1, 4, 7)]
    [InlineData(AnimationType.TranslateLocalFrom, 2, 6, 3, 2, 1)]
    [InlineData(AnimationType.TranslateRelativeFrom, 2, 6, 3, 2, 1)]
    public void Each_move_tween_has_its_own_start_and_end(AnimationType type, float from, float to, float start, float middle, float end)
    {
        root.Transform.LocalPosition = new(1, 0, 0);
        var tween = Move(type, new(from, 0, 0), new(to, 0, 0));
        tween.Play(root.Transform);
        Assert.Equal(start, root.Transform.LocalPosition.X);
        Assert.True(tween.IsAnimating);
        Step(2);
        Assert.Equal(middle, root.Transform.LocalPosition.X, 4);
        Step(2);
        Assert.Equal(end, root.Transform.LocalPosition.X, 4);
        Assert.False(tween.IsAnimating);
        Assert.Equal(["complete"], calls);
    }

    [Fact]
    public void Uniform_scale_and_Z_rotation_tweens_use_only_the_first_number()
    {
        Move(AnimationType.ScaleUniform, new(0.5f, 9, 9), new(1.5f)).Play(root.Transform);
        Move(AnimationType.RotateZ, new(350, 0, 0), new(10, 0, 0), target: "Middle/Child").Play(root.Transform);
        Assert.Equal(new Vector3(0.5f), root.Transform.LocalScale);
        Step(2);
        Assert.Equal(Vector3.One, root.Transform.LocalScale);
        Assert.Equal(0, child.Transform.Angles.Z, 3);
    }

    [Fact]
    public void A_fade_prefers_the_canvas_group_to_the_picture_and_logs_an_error_without_either()
    {
        var picture = child.AddComponent<SpriteRenderer>();
        var fade = Move(AnimationType.Fade, new(0, 0, 0), Vector3.One, target: "Middle/Child");
        fade.Play(root.Transform);
        Step(2);
        Assert.Equal(0.5f, picture.Color.a, 4);
        fade.Stop();
        fade.Reset(root.Transform);
        Assert.Equal(1, picture.Color.a);

        var group = child.AddComponent<CanvasGroup>();
        fade.Play(root.Transform);
        Assert.Equal((0, 1), (group.Alpha, picture.Color.a));

        var nothing = Move(AnimationType.Fade, default, default);
        nothing.Play(root.Transform);
        Assert.False(nothing.IsAnimating);
        Assert.Contains(Log, l => l.Kind == LogKind.Error && l.Message.Contains("Root"));
        Assert.Empty(calls);
    }

    [Fact]
    public void A_sequence_ends_after_its_last_tween_and_its_own_delay()
    {
        var sequence = new TweenData { animationType = AnimationType.Sequence, delay = 0.25f };
        sequence.OnComplete += () => calls.Add($"sequence {Clock.Frame}");
        sequence.childTweens.Add(new() { Tween = new() { tween = Move(AnimationType.TranslateLocal, new(1, 0, 0), new(2, 0, 0), 0.5f) } });
        sequence.childTweens.Add(
            new() { StartTime = 0.5f, Tween = new() { tween = Move(AnimationType.ScaleUniformTo, default, new(3, 0, 0), 0.5f) } });
        Assert.Equal(1.25f, sequence.Duration);
        sequence.Play(root.Transform);
        Assert.Equal(1, root.Transform.LocalPosition.X);        // no frame shows the position before the first tween
        Step(8);
        Assert.Equal(["complete", "complete", "sequence 5"], calls);
        Assert.Equal((2, 3), (root.Transform.LocalPosition.X, root.Transform.LocalScale.X));
        sequence.Reset(root.Transform);
        Assert.Equal((0, 1), (root.Transform.LocalPosition.X, root.Transform.LocalScale.X));

        calls.Clear();
        sequence.loop = true;
        sequence.Play(root.Transform);
        Step(20);
        Assert.True(sequence.IsAnimating);
        Assert.Equal(8, calls.Count);
        sequence.Stop();
        Step(10);
        Assert.Equal(8, calls.Count);
    }

    [Fact]
    public void An_animation_of_type_None_completes_at_once_and_a_wrong_target_path_throws()
    {
        var none = Move(AnimationType.None, default, default);
        none.Play(root.Transform);
        Assert.Equal(["complete"], calls);
        Assert.False(none.IsAnimating);
        var lost = Move(AnimationType.Scale, default, default, target: "Middle/Chid");
        string message = Assert.Throws<InvalidOperationException>(() => lost.Play(root.Transform)).Message;
        Assert.Contains("Middle/Chid", message);
        Assert.Contains("Root", message);
        Assert.Throws<InvalidCastException>(() => Move(AnimationType.TranslateAnchoredPosition, default, default).Play(root.Transform));
        Assert.Equal("Invalid animation type: 7",
            Assert.Throws<InvalidOperationException>(() => Move((AnimationType)7, default, default).Play(root.Transform)).Message);
    }

    [Fact]
    public void A_tween_entry_can_override_the_duration_delay_and_target_of_its_preset()
    {
        var preset = SettingsAsset.Create<TweenPreset>();
        preset.Tween = Move(AnimationType.TranslateLocal, default, new(4, 0, 0), target: "Middle");
        var entry = new TweenEntry
        {
            preset = preset,
            overrideTarget = TweenEntry.OverrideTargetThis,
            overrideDuration = 0.5f,
            overrideDelay = 0.25f,
        };
        entry.Tween.Play(root.Transform);
        Step(2);
        Assert.Equal(2, root.Transform.LocalPosition.X, 4);
        Assert.False(preset.Tween.IsAnimating);
        Assert.Same(entry.Tween, entry.Tween);
    }
}
