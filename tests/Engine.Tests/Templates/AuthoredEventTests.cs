namespace Engine.Tests;

public sealed class AuthoredEventTests : EngineTest
{
    class Panel : Component
    {
        public readonly List<string> Heard = [];
        public void UI_Close() => Heard.Add("closed");
        public void UI_Close(string result) => Heard.Add($"closed with {result}");
        public void SetLevel(int level) => Heard.Add($"level {level}");
        public void Slide(float value) => Heard.Add($"slide {value}");
        public void Fail() => throw new InvalidOperationException("broken panel");
        public async Task FailLater() { await Wait.NextFrame(); throw new InvalidOperationException("late failure"); }
    }

    class SpecialPanel : Panel;

    readonly Panel panel;
    readonly SceneObject button;

    public AuthoredEventTests()
    {
        var root = new SceneObject("Root");
        panel = root.AddComponent<SpecialPanel>();
        button = new("Button", new SceneObject("Row", root));
    }

    [Theory]
    [InlineData("Panel.UI_Close", "closed")]
    [InlineData("SpecialPanel.UI_Close()", "closed")]
    [InlineData("Panel.UI_Close(Later)", "closed with Later")]
    [InlineData("#Root.SetLevel(12)", "level 12")]
    [InlineData("#Root.Panel.SetLevel( 3 )", "level 3")]
    public void Content_can_call_a_method_with_at_most_one_value(string call, string heard)
    {
        var press = new AuthoredEvent();
        Assert.False(press.HasListeners);
        press.AddCall(AuthoredCall.Parse(call, button));
        Assert.True(press.HasListeners);
        press.Invoke();
        Assert.Equal([heard], panel.Heard);
    }

    [Theory]
    [InlineData("Panel.UI_Clos", "Panel has no public method called UI_Clos. Did you mean UI_Close?")]
    [InlineData("SpecialPane.UI_Close", "There is no component called SpecialPane here. Did you mean SpecialPanel?")]
    [InlineData("#Rot.UI_Close", "There is no object called Rot here. Did you mean Root?")]
    [InlineData("Panel.SetLevel(high)", "\"high\" isn't a valid whole number in range.")]
    [InlineData("Panel.SetLevel", "Panel.SetLevel exists, but doesn't fit a call without a value: a method takes at most one value.")]
    public void The_error_for_an_invalid_method_call_in_content_says_how_to_fix_it(string call, string message) =>
        Assert.Equal(message, Assert.Throws<ContentException>(() => AuthoredCall.Parse(call, button)).Message);

    [Fact]
    public void A_failing_event_listener_is_logged_and_the_others_still_run()
    {
        var press = new AuthoredEvent();
        press.AddCall(AuthoredCall.Parse("Panel.Fail", button));
        press.AddCall(AuthoredCall.Parse("Panel.FailLater", button));
        press.AddListener(() => panel.Heard.Add("code"));
        press.Invoke();
        Assert.Equal(["code"], panel.Heard);
        Step(2);
        Assert.Equal(["InvalidOperationException: broken panel", "InvalidOperationException: late failure"], Log.Select(l => l.Message));
    }

    [Fact]
    public void An_event_passes_its_value_to_all_listeners_even_if_one_removes_itself()
    {
        var changed = new AuthoredEvent<float>();
        changed.AddCall(AuthoredCall.Parse("Panel.Slide", button, typeof(float)));
        Action<float> once = null!;
        once = value => { panel.Heard.Add($"once {value}"); changed.RemoveListener(once); };
        changed.AddListener(once);
        changed.AddListener(value => panel.Heard.Add($"always {value}"));
        changed.Invoke(0.5f);
        changed.Invoke(1);
        Assert.Equal(["slide 0.5", "once 0.5", "always 0.5", "slide 1", "always 1"], panel.Heard);
        changed.RemoveAllListeners();
        Assert.True(changed.HasListeners, "what content bound stays");
    }
}
