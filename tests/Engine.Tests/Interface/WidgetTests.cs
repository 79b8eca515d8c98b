using System.Numerics;

namespace Engine.Tests;

public sealed class WidgetTests : EngineTest
{
    readonly SceneObject screen;

    public WidgetTests()
    {
        Screen.Resize(1920, 1080);
        var camera = new SceneObject("camera") { Tag = Camera.MainTag }.AddComponent<Camera>();
        camera.Layers = Layer.All;
        screen = new("screen", isInterface: true);
        screen.AddComponent<Canvas>();
        screen.AddComponent<CanvasScaler>();
    }

    SceneObject Part(string place, SceneObject? parent = null)
    {
        var part = new SceneObject("part", parent ?? screen, isInterface: true);
        part.Rect!.Place(place);
        return part;
    }

    ScrollView Scroller(string place, bool horizontal, Vector2 contentSize, SceneObject? parent = null)
    {
        var holder = Part(place, parent);
        holder.AddComponent<HitArea>();
        var view = holder.AddComponent<ScrollView>();
        (view.Horizontal, view.Vertical, view.HasMomentum) = (horizontal, !horizontal, false);
        view.Content = Part("top-left 0 0 10x10", holder).Rect!;
        view.Content.SizeDelta = contentSize;
        view.VerticalNormalizedPosition = 1;
        view.HorizontalNormalizedPosition = 0;
        return view;
    }

    [Fact]
    public void Nested_scroll_views_take_drags_in_their_own_direction_and_fingers_act_separately()
    {
        var column = Scroller("center 0 0 800x800", horizontal: false, new(800, 1600));
        var row = Scroller("top-left 0 0 800x200", horizontal: true, new(1600, 200), column.Content.Object);
        var other = Part("bottom-right 0 0 100x100").AddComponent<Presses>();
        other.Object.AddComponent<HitArea>();

        InputFeed.BeginTouch(7, new(960, 840));     // on the row
        InputFeed.BeginTouch(9, new(1900, 20));
        Step();
        InputFeed.MoveTouch(7, new(760, 840));
        Step(2);
        Assert.Equal((0.25f, 1f, 1), (MathF.Round(row.HorizontalNormalizedPosition, 4), column.VerticalNormalizedPosition, other.Down));
        InputFeed.EndTouch(7, new(760, 840));
        InputFeed.EndTouch(9, new(1900, 20));
        Step(2);
        Assert.Equal((0, 1), (other.Down, other.Clicks));

        InputFeed.BeginTouch(8, new(960, 840));
        Step();
        InputFeed.MoveTouch(8, new(960, 1040));
        Step();
        Assert.Equal((0.25f, 0.75f), (MathF.Round(row.HorizontalNormalizedPosition, 4), MathF.Round(column.VerticalNormalizedPosition, 4)));
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(60, false)]
    public void A_list_glides_on_after_a_drag_unless_the_pointer_rests_before_release(int framesOfRest, bool glides)
    {
        var list = Scroller("center 0 0 800x800", horizontal: false, new(800, 8000));
        list.HasMomentum = true;
        InputFeed.MovePointer(new(960, 300));
        InputFeed.PressPointer();
        for (int i = 1; i <= 10; i++)
        {
            Step(1, 1 / 60f);
            InputFeed.MovePointer(new(960, 300 + 40 * i));
        }
        Step(1 + framesOfRest, 1 / 60f);
        float before = list.VerticalNormalizedPosition;
        InputFeed.ReleasePointer();
        Step(30, 1 / 60f);
        Assert.Equal(glides, before - list.VerticalNormalizedPosition > 0.01f);
    }

    [Fact]
    public void A_popup_scaled_to_zero_catches_no_presses_elsewhere()
    {
        var below = Part("bottom-right 0 0 100x100").AddComponent<Presses>();
        below.Object.AddComponent<HitArea>();
        var popup = Part("center 0 0 100x100");
        Part("fill", popup).AddComponent<HitArea>();
        popup.Transform.LocalScale = Vector3.Zero;
        InputFeed.BeginTouch(1, new(1900, 20));
        Step();
        Assert.Equal(1, below.Down);
    }

    sealed class Presses : Component, IPointerPressHandler, IPointerClickHandler
    {
        public int Down, Clicks;
        public void OnPointerDown(PointerEvent pointer) => Down++;
        public void OnPointerUp(PointerEvent pointer) => Down--;
        public void OnPointerClick(PointerEvent pointer) => Clicks++;
    }

    [Fact]
    public void A_button_appearing_under_the_pointer_works_only_after_a_pause_or_a_move_onto_it()
    {
        var button = Part("center 0 0 100x100").AddComponent<Button>();
        button.Object.AddComponent<HitArea>();
        button.RestWanted = 1;
        int presses = 0;
        button.Press.AddListener(() => presses++);
        void Click(int x)
        {
            InputFeed.MovePointer(new(x, 540));
            InputFeed.PressPointer();
            Step(1, 0.01f);
            InputFeed.ReleasePointer();
            Step(1, 0.01f);
        }
        button.Object.SetActive(false);
        Click(960);
        button.Object.SetActive(true);
        foreach (float pause in (float[])[0.5f, 0.9f, 1.1f])
        {
            Assert.Equal(0, presses);
            Step(1, pause);
            Click(970);
        }
        Assert.Equal(1, presses);
        Click(100);
        Click(960);
        Assert.Equal(2, presses);

        button.Object.SetActive(false);         // after a long pause, but before anybody could have read the button
        Step(1, 5);
        button.Object.SetActive(true);
        Step(1, 0.3f);
        Click(960);
        Assert.Equal(2, presses);
    }

    [Fact]
    public void A_button_that_waits_for_the_pointer_to_move_ignores_trembling_even_at_its_edge()
    {
        var button = Part("center 0 0 100x100").AddComponent<Button>();
        button.Object.AddComponent<HitArea>();
        button.WantsMove = true;
        int presses = 0;
        button.Press.AddListener(() => presses++);
        button.Object.SetActive(false);
        InputFeed.MovePointer(new(1007, 540));
        Step();
        button.Object.SetActive(true);
        foreach (int x in (int[])[1007, 1011, 1008, 1000, 992, 984])
        {
            Click(x);
            Assert.Equal(0, presses);
        }
        Click(970);
        Click(970);
        Assert.Equal(2, presses);

        void Click(int x)
        {
            Step(1, 2);
            InputFeed.MovePointer(new(x, 540));
            Step();
            InputFeed.PressPointer();
            Step();
            InputFeed.ReleasePointer();
            Step();
        }
    }

    [Fact]
    public void A_button_reactivated_within_a_frame_still_waits_for_the_pointer_to_move()
    {
        var button = Part("center 0 0 200x100").AddComponent<Button>();
        button.Object.AddComponent<HitArea>();
        button.WantsMove = true;
        int presses = 0;
        button.Press.AddListener(() => presses++);
        InputFeed.MovePointer(new(700, 540));
        Step();
        InputFeed.MovePointer(new(960, 540));
        Step();
        button.Object.SetActive(false);
        button.Object.SetActive(true);
        Step(2);
        Click();
        Assert.Equal(0, presses);
        InputFeed.MovePointer(new(1000, 540));
        Click();
        Assert.Equal(1, presses);

        static void Click()
        {
            Step();
            InputFeed.PressPointer();
            Step();
            InputFeed.ReleasePointer();
            Step();
        }
    }

    [Fact]
    public void A_toggle_group_keeps_one_toggle_on_unless_none_is_allowed()
    {
        var group = screen.AddComponent<ToggleGroup>();
        var toggles = Enumerable.Range(0, 3).Select(_ => Part("center 0 0 10x10").AddComponent<Toggle>()).ToArray();
        foreach (var toggle in toggles) toggle.Group = group;
        var changes = new List<string>();
        for (int i = 0; i < 3; i++)
        {
            int place = i;
            toggles[i].Changed.AddListener(value => changes.Add($"{place}{(value ? '+' : '-')}"));
        }
        toggles[0].Value = true;
        toggles[2].Value = true;
        toggles[2].Value = false;
        Assert.Equal(["0+", "0-", "2+"], changes);
        Assert.Same(toggles[2], group.Current);
        group.AllowsNone = true;
        toggles[2].Value = false;
        Assert.Null(group.Current);
    }

    [Theory]
    [InlineData("one two", "Ctrl+Left Shift+Home Delete", "two")]
    [InlineData("one two", "Home Ctrl+Right Backspace", "onetwo")]
    [InlineData("ab👩‍🚀", "Backspace Backspace", "a")]
    [InlineData("ab", "Ctrl+A Ctrl+C End Ctrl+V Ctrl+V", "ababab")]
    [InlineData("line\nnext", "Up Home X", "Xline\nnext")]
    [InlineData("abc", "Ctrl+A Ctrl+X", "")]
    public void Editing_keys_and_shortcuts_work_in_a_text_field(string text, string keys, string expected)
    {
        var holder = Part("center 0 0 500x200");
        var label = Part("fill", holder).AddComponent<Label>();
        label.Alignment = TextAlignment.Left;
        var field = holder.AddComponent<InputField>();
        (field.Text, field.IsMultiline, field.Value) = (label, true, text);
        field.Focus();
        Step();
        foreach (string stroke in keys.Split(' '))
        {
            var parts = stroke.Split('+');
            if (stroke == "X") InputFeed.Write("X");
            else
            {
                if (parts.Length > 1) InputFeed.Press(parts[0] == "Ctrl" ? Key.Control : Key.Shift);
                InputFeed.Press(Enum.Parse<Key>(parts[^1]));
            }
            Step();
            if (stroke == "X") continue;
            InputFeed.Release(Enum.Parse<Key>(parts[^1]));
            if (parts.Length > 1) InputFeed.Release(parts[0] == "Ctrl" ? Key.Control : Key.Shift);
            Step();
        }
        Assert.Equal(expected, field.Value);
    }

    [Theory]
    [InlineData("Robin", "Backspace Backspace Backspace Backspace Backspace Q u i l l a", "Quilla")]
    [InlineData("ab", "Backspace Left X End Y", "XaY")]
    public void Keys_typed_during_one_slow_frame_keep_their_order(string text, string keys, string expected)
    {
        var holder = Part("center 0 0 500x200");
        var field = holder.AddComponent<InputField>();
        (field.Text, field.IsMultiline, field.Value) = (Part("fill", holder).AddComponent<Label>(), true, text);
        field.Focus();
        Step();
        foreach (string stroke in keys.Split(' '))
        {
            var key = Enum.Parse<Key>(stroke, ignoreCase: true);
            InputFeed.Press(key);
            if (stroke.Length == 1) InputFeed.Write(stroke);
            InputFeed.Release(key);
        }
        Step(20);
        Assert.Equal(expected, field.Value);
    }

    [Theory]
    [InlineData("Tab", 1)]
    [InlineData("Tab Tab", 3)]          // the third field is disabled
    [InlineData("Tab Tab Tab", 0)]
    [InlineData("Shift+Tab", 3)]
    public void Tab_moves_between_the_enabled_text_fields(string keys, int expected)
    {
        var fields = Enumerable.Range(0, 4).Select(_ =>
        {
            var holder = Part("center 0 0 500x200");
            var field = holder.AddComponent<InputField>();
            field.Text = Part("fill", holder).AddComponent<Label>();
            return field;
        }).ToArray();
        fields[2].Interactable = false;
        fields[0].Focus();
        foreach (string stroke in keys.Split(' '))
        {
            if (stroke != "Tab") InputFeed.Press(Key.Shift);
            InputFeed.Press(Key.Tab);
            Step();
            InputFeed.Release(Key.Tab);
            Step();
        }
        Assert.Equal(expected, Array.FindIndex(fields, field => field.IsFocused));
    }

    [Fact]
    public void Waiting_for_a_click_is_cancelled_when_the_button_is_destroyed()
    {
        var button = Part("center 0 0 100x100").AddComponent<Button>();
        var click = button.WaitClick();
        EngineObject.Destroy(button.Object);
        Step();
        Assert.True(click.IsCanceled);
    }

    public override void Dispose()
    {
        base.Dispose();
        Screen.Resize(1280, 720);
        GC.SuppressFinalize(this);
    }
}
