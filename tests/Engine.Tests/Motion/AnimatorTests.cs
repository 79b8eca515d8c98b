using System.Numerics;

namespace Engine.Tests;

public sealed class AnimatorTests : EngineTest
{
    const string Door = """
        <Animator start="Closed">
          <Bool name="Enabled" /> <Int name="Place" value="1" /> <Float name="Scale" /> <Trigger name="Knock" />
          <State name="Closed">
            <Go to="Open" when="Enabled and Place = 1" />
            <Go to="Ajar" when="Scale > 0.5" />
          </State>
          <State name="Open"> <Go to="Closed" when="not Enabled" /> </State>
          <State name="Ajar" clip="Open" speed="0.5"> <Go to="Closed" after="1" blend="0.5" /> </State>
          <State name="Shaking" />
          <Any> <Go to="Shaking" when="Knock" /> </Any>
          <Clip name="Open" seconds="1">
            <Keys field="Transform.LocalPosition"> <Key at="0" value="0 0 0" /> <Key at="1" value="4 8 0" /> </Keys>
            <Keys of="Sign/Light" field="Lamp.Glow.a" ease="OutQuad"> <Key at="0" value="0" /> <Key at="1" value="1" /> </Keys>
            <Keys of="Sign" field="active"> <Key at="0" value="false" /> <Key at="0.5" value="true" /> </Keys>
            <Event at="0" call="Hears(begin)" /> <Event at="0.5" call="Hears(half)" /> <Event at="1" call="Hears(end)" />
          </Clip>
          <Clip name="Shaking" seconds="0.5" loops="true"> <Event at="0.1" call="Hears(shake)" /> </Clip>
        </Animator>
        """;

    sealed class Lamp : Component { public Color Glow = new(1, 0.5f, 0, 1); }

    sealed class Listener : Component
    {
        public readonly List<string> Heard = [];
        public void Hears(string what) => Heard.Add(what);
    }

    readonly SceneObject door, sign;
    readonly Listener listener;
    readonly Lamp lamp;
    readonly Animator animator;

    public AnimatorTests()
    {
        door = new("Door");
        sign = new("Sign", door);
        lamp = new SceneObject("Light", sign).AddComponent<Lamp>();
        listener = door.AddComponent<Listener>();
        animator = door.AddComponent<Animator>();
        animator.Controller = Read(Door);
    }

    static AnimatorController Read(string text) => new AnimatorReader("test.animator.xml").Read(text);

    void AssertState(string name, float time)
    {
        Assert.True(animator.CurrentState.IsName(name), $"the state is not {name}");
        Assert.Equal(time, animator.CurrentState.NormalisedTime, 4);
    }

    [Fact]
    public void Setting_a_parameter_starts_a_state_whose_clip_animates_fields_and_calls_methods()
    {
        Step();
        Assert.True(animator.CurrentState.IsName("Closed"));
        animator.SetBool("Enabled", true);
        Step();
        AssertState("Open", 0);
        Assert.False(sign.ActiveSelf);
        Step(2);
        AssertState("Open", 0.5f);
        Assert.Equal(new Vector3(2, 4, 0), door.Transform.LocalPosition);
        Assert.Equal(new Color(1, 0.5f, 0, 0.75f), lamp.Glow);
        Assert.True(sign.ActiveSelf);
        Assert.Equal(["begin", "half"], listener.Heard);
        Step(6);
        AssertState("Open", 2);
        Assert.Equal(["begin", "half", "end"], listener.Heard);

        door.Transform.LocalPosition = default;
        Step();
        Assert.Equal(default, door.Transform.LocalPosition);     // a finished clip releases its fields
    }

    [Fact]
    public void Disabling_an_animator_freezes_it_and_deactivating_its_object_resets_it()
    {
        animator.SetBool("Enabled", true);
        Step(3);
        animator.Enabled = false;
        Step(2);
        animator.Enabled = true;
        Step();
        AssertState("Open", 0.75f);

        door.SetActive(false);
        Assert.False(animator.GetBool("Enabled"));
        Assert.Equal((default, 1), (door.Transform.LocalPosition, lamp.Glow.a));
        door.SetActive(true);
        Step(2);
        Assert.True(animator.CurrentState.IsName("Closed"));
    }

    [Fact]
    public void A_trigger_fires_once_and_a_looping_clip_repeats_its_events()
    {
        animator.SetTrigger("Knock");
        Step(5);
        AssertState("Shaking", 2);
        Assert.False(animator.GetBool("Knock"));
        Assert.Equal(["shake", "shake"], listener.Heard);
        listener.Heard.Clear();
        Step(1, 2);
        Assert.Equal(4, listener.Heard.Count);
    }

    [Fact]
    public void An_animation_clip_can_start_at_any_point_and_be_frozen()
    {
        animator.Speed = 0;
        animator.Play(Animator.Hash("Ajar"), 0.75f);
        Step(3);
        AssertState("Ajar", 0.75f);
        Assert.Equal(3, door.Transform.LocalPosition.X);
        animator.Speed = 1;
        Step(2);
        Assert.True(animator.CurrentState.IsName("Closed"));
        Assert.Equal(["end"], listener.Heard);
    }

    [Fact]
    public void An_animation_blend_starts_from_the_current_field_values()
    {
        animator.Controller = Read("""
            <Animator>
              <Bool name="Away" />
              <State name="Here"> <Go to="There" when="Away" blend="1" /> </State> <State name="There" />
              <Clip name="There" seconds="1"> <Keys field="Transform.LocalPosition.x"> <Key at="0" value="8" /> </Keys> </Clip>
            </Animator>
            """);
        door.Transform.LocalPosition = new(4, 1, 0);
        animator.SetBool("Away", true);
        Step(3);
        Assert.Equal(new Vector3(6, 1, 0), door.Transform.LocalPosition);
        Step(2);
        Assert.Equal(new Vector3(8, 1, 0), door.Transform.LocalPosition);
    }

    [Fact]
    public void Code_can_add_an_event_at_any_point_of_an_animation_clip()
    {
        var clip = Assert.Single(animator.Controller!.Clips, c => c.Name == "Open");
        animator.AddClipEvent("Open", clip.Length - 0.05f, () => listener.Heard.Add("finished"));
        animator.AddClipEvent("Open", -1, () => animator.SetBool("Enabled", false));
        animator.SetBool("Enabled", true);
        animator.Play("Open", 0.5f);
        Step(3);
        Assert.Equal(["half", "finished", "end"], listener.Heard);
    }

    [Fact]
    public void An_animator_reports_a_missing_object_and_plays_the_rest()
    {
        EngineObject.Destroy(sign);
        var other = new SceneObject("Other").AddComponent<Animator>();
        other.Controller = Read(Door);
        other.SetBool("Enabled", true);
        Step(3);
        Assert.Equal(2, other.Transform.LocalPosition.X);
        Assert.Contains(Log, l => l.Message.Contains("test.animator.xml(13): \"Other\" has no object at \"Sign/Light\""));
        Assert.Contains(Log, l => l.Message.Contains("has no public method called Hears"));
    }

    [Fact]
    public void An_animator_allocates_nothing_while_it_plays()
    {
        animator.Play("Ajar");
        var shaking = new SceneObject("Other").AddComponent<Animator>();
        shaking.Controller = Read("""
            <Animator> <State name="A" />
              <Clip name="A" loops="true">
                  <Keys field="Transform.LocalScale.x"> <Key at="0" value="1" /> <Key at="1" value="2" /> </Keys> </Clip>
            </Animator>
            """);
        Step(50, 0.01f);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Step(50, 0.01f);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Theory]
    [InlineData("<Animator>\n<State name='A'/>\n<Stat name='B'/></Animator>",
        "test.animator.xml(3): <Animator> can't contain <Stat>. Did you mean State?")]
    [InlineData("<Animator><State name='Off'/>\n<State name='On'><Go to='Of' after='1'/></State></Animator>",
        "test.animator.xml(2): There is no state called Of. Did you mean Off?")]
    [InlineData("<Animator><Bool name='Enabled'/><State name='Off'><Go to='Off' when='enabld'/></State></Animator>",
        "test.animator.xml(1): There is no parameter called enabld. Did you mean Enabled?")]
    [InlineData("<Animator><State name='A'/><Clip name='A'><Keys field='Lamp.Glo'><Key value='1'/></Keys></Clip></Animator>",
        "test.animator.xml(1): Lamp has no field called Glo. Did you mean Glow?")]
    [InlineData("<Animator><State name='A'/><Clip name='A'><Keys field='Lamp.Glow'>\n<Key value='blue'/></Keys></Clip></Animator>",
        "test.animator.xml(2): \"blue\" isn't a colour: write #RRGGBB or #RRGGBBAA.")]
    [InlineData("<Animator><State name='A'/>\n<State name='B'></Animator>", "test.animator.xml(2): ")]
    public void An_animator_error_gives_its_line_and_suggests_the_nearest_name(string text, string message) =>
        Assert.StartsWith(message, Assert.Throws<ContentException>(() => Read(text)).Message);
}
