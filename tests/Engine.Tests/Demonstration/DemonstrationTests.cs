using System.Numerics;

namespace Engine.Tests;

/// <summary>Uses the game's widgets as a player does, on the screen that shows them all.</summary>
public sealed class DemonstrationTests : EngineTest
{
    readonly SceneObject screen;

    public DemonstrationTests()
    {
        ContentCatalogue.Open(Path.Combine(AppContext.BaseDirectory, "content"));
        Screen.Resize(1920, 1080);
        var camera = new SceneObject("camera").AddComponent<Camera>();
        camera.Object.Tag = Camera.MainTag;
        screen = ContentCatalogue.Load<SceneObject>("demonstration").Instantiate();
        Step();
    }

    SceneObject Find(string name, SceneObject? below = null) =>
        Search(below ?? screen, name) ?? throw new InvalidOperationException($"There is no {name} on the screen.");

    static SceneObject? Search(SceneObject at, string name) =>
        at.Name == name ? at : at.Transform.Children.Select(child => Search(child.Object, name)).FirstOrDefault(found => found is not null);

    T Get<T>(string name) where T : class => Find(name).GetComponentInChildren<T>()!;

    /// <summary>The screen position of a widget's centre, or of a point offset from it in the widget's own units.</summary>
    static Vector2 At(SceneObject widget, float right = 0, float up = 0)
    {
        var middle = widget.Rect!.Rect.Center;
        return Camera.Main!.WorldToScreen(widget.Transform.TransformPoint(new(middle.X + right, middle.Y + up, 0)));
    }

    static void Click(SceneObject widget, float right = 0, float up = 0)
    {
        InputFeed.MovePointer(At(widget, right, up));
        InputFeed.PressPointer();
        Step(seconds: 0.02f);
        InputFeed.ReleasePointer();
        Step(seconds: 0.02f);
    }

    static void Drag(Vector2 from, Vector2 to, int frames = 5)
    {
        InputFeed.MovePointer(from);
        InputFeed.PressPointer();
        Step(seconds: 0.02f);
        for (int i = 1; i <= frames; i++)
        {
            InputFeed.MovePointer(Vector2.Lerp(from, to, (float)i / frames));
            Step(seconds: 0.02f);
        }
        InputFeed.ReleasePointer();
        Step(seconds: 0.02f);
    }

    static void Type(Key key)
    {
        InputFeed.Press(key);
        InputFeed.Release(key);
        Step(2, 0.02f);
    }

    [Fact]
    public void A_button_sinks_when_pressed_and_fires_only_if_released_on_it()
    {
        var save = Get<Button>("Save");
        int pressed = 0;
        save.Press.AddListener(() => pressed++);
        var waiting = save.WaitClick();
        float before = save.Transform.Position.Y;
        InputFeed.MovePointer(At(save.Object));
        InputFeed.PressPointer();
        Step(3, 0.05f);
        Assert.Equal(-6 / 108f, save.Transform.Position.Y - before, 4);
        Assert.Equal((0, false), (pressed, waiting.IsCompleted));
        InputFeed.ReleasePointer();
        Step(5, 0.05f);
        Assert.Equal((1, true), (pressed, waiting.IsCompletedSuccessfully));
        Assert.Equal(before, save.Transform.Position.Y, 4);

        Drag(At(save.Object), At(Find("Later")));
        save.Interactable = false;
        Click(save.Object);
        save.Interactable = true;
        Find("Settings").AddComponent<CanvasGroup>().Interactable = false;
        Click(save.Object);
        Assert.Equal(1, pressed);
        Find("Settings").GetComponent<CanvasGroup>()!.Interactable = true;

        // Disabling input cancels a press in progress.
        InputFeed.PressPointer();
        Step();
        InterfaceInput.Enabled = false;
        InterfaceInput.Enabled = true;
        InputFeed.ReleasePointer();
        Step();
        Assert.Equal(1, pressed);
        Click(save.Object);
        Assert.Equal(2, pressed);
    }

    [Fact]
    public void Toggles_sliders_and_dropdowns_respond_to_the_pointer()
    {
        var news = Get<Toggle>("NewsSwitch");
        Click(news.Object);
        Assert.True(news.Value && Find("On", news.Object).ActiveInHierarchy && !Find("Off", news.Object).ActiveInHierarchy);

        var music = Get<Slider>("MusicSlider");
        var heard = new List<float>();
        music.Changed.AddListener(heard.Add);
        music.SetWithoutNotify(0.5f);
        Assert.Empty(heard);
        Drag(At(music.Object), At(music.Object, right: 99));        // the knob travels 396 units
        Assert.Equal(0.75f, music.Value, 2);
        Click(music.Object, right: -225);
        Assert.Equal((0, 0f), (music.Value, heard[^1]));

        var language = Get<Dropdown>("LanguageDropdown");
        int chosen = -1;
        language.Changed.AddListener(choice => chosen = choice);
        Click(language.Object);
        Click(Find("Deutsch"));
        Assert.Equal((1, "Deutsch", false), (chosen, language.Caption!.Text, language.IsOpen));
        Click(language.Object);
        Click(Find("Later"));                                       // only closes the list
        Assert.Equal((false, "Deutsch"), (language.IsOpen, language.Chosen));
    }

    [Fact]
    public void A_list_scrolls_by_drag_wheel_and_scrollbar_without_pressing_its_rows()
    {
        var list = Get<ScrollView>("CaseList");
        int pressed = 0;
        foreach (var row in list.Content.Children) row.Object.GetComponent<Button>()!.Press.AddListener(() => pressed++);
        Assert.Equal(1, list.VerticalNormalizedPosition, 3);

        var middle = At(list.Object);
        Drag(middle, middle + new Vector2(0, 100));
        float afterDrag = list.VerticalNormalizedPosition;
        Assert.InRange(afterDrag, 0.1f, 0.9f);
        Step(20, 0.02f);
        Assert.True(list.VerticalNormalizedPosition < afterDrag);   // it glides on
        Drag(middle, middle + new Vector2(0, 400));
        Step(80, 0.02f);
        Assert.Equal(0, list.VerticalNormalizedPosition, 3);        // and springs back from beyond the end
        Assert.Equal(0, pressed);

        InputFeed.MovePointer(middle);
        InputFeed.TurnWheel(new(0, 1));
        Step(40, 0.02f);
        Assert.InRange(list.VerticalNormalizedPosition, 0.05f, 0.9f);
        var handle = Find("Handle", list.Object);
        Drag(At(handle), At(handle) + new Vector2(0, 500));
        Assert.Equal(1, list.VerticalNormalizedPosition, 3);
        Click(list.Content.GetChild(1).Object);
        Assert.Equal(1, pressed);
    }

    [Fact]
    public void A_text_field_stops_at_its_limit_and_escape_restores_the_old_text()
    {
        var name = Get<InputField>("NameField");
        var submitted = new List<string>();
        name.Submitted.AddListener(submitted.Add);
        Click(name.Object);
        InputFeed.Write("Ann Boleyn of Hever");
        Step();
        Assert.Equal(("Ann Boleyn of He", false), (name.Value, name.Placeholder!.Object.ActiveSelf));
        InputFeed.Press(Key.Control);
        Type(Key.Backspace);                                        // a word
        InputFeed.Release(Key.Control);
        Type(Key.Home);
        Type(Key.Delete);
        InputFeed.Write("É");
        Type(Key.Enter);
        Assert.Equal(("Énn Boleyn of ", false), (name.Value, name.IsFocused));
        Assert.Equal(["Énn Boleyn of "], submitted);

        name.Focus();
        InputFeed.Write("x");
        Step();
        Assert.Equal("Énn Boleyn of x", name.Value);
        Type(Key.Escape);
        Assert.Equal("Énn Boleyn of ", name.Value);
        Assert.Single(submitted);
    }

    [Fact]
    public void The_demonstration_screen_allocates_nothing_at_rest()
    {
        Screen.Resize(640, 360);        // a small screen shows it as well as a large one
        using var shown = new TestScreen();
        InputFeed.MovePointer(At(Find("Save")));
        Step(40);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Step(10);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void The_demonstration_screen_matches_its_approved_picture()
    {
        Click(Find("NameField"));
        InputFeed.Write("Evelyn");
        Screen.Resize(640, 360);
        Step(seconds: 0.01f);
        var picture = Display.RenderToPicture();
        ApprovedPicture.Check(picture, "demonstration");
        EngineObject.Destroy(picture);
    }

    [Fact]
    public void The_text_samples_match_their_approved_picture()
    {
        EngineObject.Destroy(screen);
        Screen.Resize(960, 540);
        ContentCatalogue.Load<SceneObject>("demonstration-text").Instantiate();
        Step();
        var picture = Display.RenderToPicture();
        ApprovedPicture.Check(picture, "demonstration-text");
        EngineObject.Destroy(picture);
    }

    public override void Dispose()
    {
        base.Dispose();
        Screen.Resize(1280, 720);
        GC.SuppressFinalize(this);
    }
}
