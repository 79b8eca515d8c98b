using System.Numerics;

namespace Engine.Tests;

public sealed class TemplateTests : ContentTest
{
    [NeedsRect]
    class CardLabel : Component
    {
        public string text = "";
        public int size = 10;
        public AuthoredEvent press = new();
    }

    class CardPanel : Component
    {
        public static readonly List<string> Woken = [];
        public CardLabel title = null!;
        public Transform? frame;
        public List<SceneObject> rows = [];
        public SceneObject? prefab;
        public CardLabel? widget;
        public string Closed = "";
        protected internal override void Awake() => Woken.Add($"{Name}: {title?.text} {rows.Count}");
        public void UI_Close(string result) => Closed = result;
        public void UI_Mark(SceneObject row) => Closed = row.Name;
    }

    const string Button = """
        <Object name="Button" rect="center 0 0 200x80">
          <Offer name="text" field="#Label.text" />
          <Offer name="press" field="#Label.press" />
          <Object name="Label"><CardLabel text="none" size="20" /></Object>
        </Object>
        """;

    readonly string popup = """
        <Object name="Popup" layer="UI" tag="Screen">
          <CardPanel title="#Title" frame="#Frame" rows="#Row 1, #Row 2" prefab="widgets/button" widget="widgets/label" />
          <Object name="Title" rect="top 0 -20 300x50"><CardLabel text="Hello" /></Object>
          <Object name="Frame" rotation="90" scale="2" active="false">
            <Object name="Row 1" /><Object name="Row 2" />
          </Object>
          <Use name="Later" template="widgets/button" rect="bottom 0 0 100x40" text="LATER"
              press="CardPanel.UI_Close(Later); CardPanel.UI_Mark(#Row 2)" />
          <Use name="Now" template="widgets/button" text="NOW" />
        </Object>
        """;

    public TemplateTests()
    {
        CardPanel.Woken.Clear();
        Write("widgets/button.xml", Button);
        Write("widgets/label.xml", "<Object><CardLabel text='plain'/></Object>");
    }

    [Fact]
    public void A_template_can_nest_others_and_bind_references_and_events_to_its_own_objects()
    {
        Write("popup.xml", popup);
        var template = ContentCatalogue.Load<SceneObject>("popup");
        Assert.Empty(CardPanel.Woken);
        var copy = template.Instantiate();
        Assert.Equal(["Popup(Clone): Hello 2"], CardPanel.Woken);
        var panel = copy.GetComponent<CardPanel>()!;
        Assert.Same(copy.Transform.Find("Title")!.Object, panel.title.Object);
        Assert.Same(copy.Transform.Find("Frame"), panel.frame);
        Assert.Equal((90f, new Vector3(2), false), (panel.frame!.LocalRotation, panel.frame.LocalScale, panel.frame.Object.ActiveSelf));
        Assert.Same(ContentCatalogue.Load<SceneObject>("widgets/button"), panel.prefab);
        Assert.Equal("plain", panel.widget!.text);

        var later = copy.Transform.Find("Later/Label")!.Object.GetComponent<CardLabel>()!;
        Assert.Equal(("LATER", 20, "NOW"),
            (later.text, later.size, copy.Transform.Find("Now/Label")!.Object.GetComponent<CardLabel>()!.text));
        Assert.Equal(new Vector2(100, 40), later.Object.Rect!.Size);
        Assert.Equal((Layer.UI, "Screen"), (later.Object.Layer, copy.Tag));
        later.press.Invoke();
        Assert.Equal("Row 2", panel.Closed);
        Assert.Equal("", template.GetComponent<CardPanel>()!.Closed);
    }

    [Fact]
    public void A_derived_template_changes_and_extends_its_base_and_keeps_its_offers()
    {
        Write("frame.xml", """
            <Object name="Frame" rect="fill 10"><Offer name="title" field="#Title.text" />
              <CardPanel title="#Title" /><Object name="Title"><CardLabel text="-" size="30" /></Object><Object name="Body" />
            </Object>
            """);
        Write("gift.xml", """
            <Object name="Gift" base="frame" title="GIFT">
              <CardPanel rows="#Extra" /><Object name="Title"><CardLabel size="40" /></Object>
              <Object name="Body"><Object name="Extra" /></Object>
            </Object>
            """);
        Write("use.xml", """<Object><Use template="gift" title="AGAIN" /></Object>""");
        var gift = ContentCatalogue.Load<SceneObject>("gift").Instantiate();
        var panel = gift.GetComponent<CardPanel>()!;
        Assert.Equal(("GIFT", 40, "Extra", 2, 1),
            (panel.title.text, panel.title.size, panel.rows[0].Name, gift.Transform.ChildCount, gift.Components.Count));
        Assert.Same(gift.Transform.Find("Title")!.Object, panel.title.Object);
        Assert.Equal("AGAIN", ContentCatalogue.Load<SceneObject>("use").Instantiate().GetComponentInChildren<CardLabel>()!.text);
    }

    [Fact]
    public void Child_elements_named_after_a_field_fill_its_list_record_or_map()
    {
        Write("guide.xml", """
            <Object>
              <Guide>
                <steps><ShowWord word="HELLO" /><TurnTo angle="1.5" target="#Arrow" /></steps>
                <colours><Item key="Red" value="#FF0000" /><Item key="Half" value="#00000080" /></colours>
                <marks><Item key="1" word="ONE" /></marks>
                <first word="FIRST" />
                <words><Item>a, b</Item><Item>c</Item></words>
              </Guide>
              <Object name="Arrow" />
            </Object>
            """);
        var original = ContentCatalogue.Load<Guide>("guide").Instantiate();
        var guide = original.Instantiate();
        var turn = Assert.IsType<TurnTo>(guide.steps[1]);
        Assert.Equal(("HELLO", 1.5f, "ONE", "FIRST", 5),
            (((ShowWord)guide.steps[0]).word, turn.angle, guide.marks[1].word, guide.first.word, guide.first.size));
        Assert.Same(guide.Transform.GetChild(0).Object, turn.target);
        Assert.NotSame(original.steps[1], turn);
        Assert.Equal((new Color(1, 0, 0), 0x80 / 255f), (guide.colours["Red"], guide.colours["Half"].a));
        Assert.Equal(["a, b", "c"], guide.words);
    }

    abstract class GuideStep;
    class ShowWord : GuideStep { public string word = ""; public int size = 5; }
    class TurnTo : GuideStep { public float angle; public SceneObject? target; }
    class Guide : Component
    {
        public List<GuideStep> steps = [];
        public Dictionary<string, Color> colours = [];
        public Dictionary<int, ShowWord> marks = [];
        public ShowWord first = new();
        public string[] words = [];
    }

    [Fact]
    public void A_template_copy_can_start_inactive_and_a_live_object_can_be_copied()
    {
        Write("popup.xml", popup);
        var asleep = ContentCatalogue.Load<CardPanel>("popup").Instantiate(inactive: true);
        Assert.Empty(CardPanel.Woken);
        asleep.title.text = "changed by code";
        asleep.Closed = "also";
        var twin = asleep.Object.Instantiate();
        Assert.Equal(("changed by code", "also"), (twin.GetComponent<CardPanel>()!.title.text, twin.GetComponent<CardPanel>()!.Closed));
        Assert.NotSame(asleep.title, twin.GetComponent<CardPanel>()!.title);
        twin.SetActive(true);
        Assert.Single(CardPanel.Woken);
    }

    [Fact]
    public void Every_error_in_a_template_is_reported_with_its_line()
    {
        Write("broken.xml", """
            <Object name="Broken">
              <CardPanl />
              <CardPanel titel="#Title" title="#Titel" frame="popop" />
              <Object name="Title" aktive="true"><CardLabel size="big" press="CardPanel.UI_Clos" /></Object>
              <Use template="widgets/buton" />
              <Use template="widgets/button" txt="x" />
              <Use template="broken" />
              <Object rect="tp 0 0 1x1" />
            </Object>
            """);
        var fault = Assert.Throws<ContentException>(() => ContentCatalogue.Load<SceneObject>("broken"));
        Assert.Equal([
            "broken.xml(2): There is no Component called CardPanl. Did you mean CardPanel?",
            "broken.xml(3): \"popop\" can't be a Transform: write #Name for an object of this template.",
            "broken.xml(3): CardPanel has no field called titel. Did you mean title?",
            "broken.xml(3): There is no object called Titel here. Did you mean Title?",
            "broken.xml(4): \"big\" isn't a valid whole number in range.",
            "broken.xml(4): An object has no attribute called aktive. Did you mean active?",
            "broken.xml(4): CardPanel has no public method called UI_Clos. Did you mean UI_Close?",
            "broken.xml(5): There is no SceneObject at \"widgets/buton\". Did you mean widgets/button?",
            "broken.xml(6): An object has no attribute called txt. Did you mean text? This template offers text, press.",
            "broken.xml(7): broken contains itself: broken > broken.",
            "broken.xml(8): \"tp\" isn't a rectangle's position. Did you mean top?",
        ], fault.Others.Prepend(fault).OrderBy(f => f.Line).ThenBy(f => f.Fault).Select(f => f.Message));
    }

    [Fact]
    public void Templates_can_reference_each_other_in_a_cycle()
    {
        Write("a.xml", """<Object name="A"><CardPanel prefab="b" title="#" /><CardLabel /></Object>""");
        Write("b.xml", """<Object name="B"><CardPanel prefab="a" title="#" /><CardLabel /></Object>""");
        var a = ContentCatalogue.Load<CardPanel>("a");
        Assert.Same(a.Object, a.prefab!.GetComponent<CardPanel>()!.prefab);
    }
}
