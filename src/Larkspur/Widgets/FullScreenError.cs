using Engine;

namespace Larkspur.Widgets;

/// <summary>
/// Covers the whole screen with a message, for failures after which nothing else can be trusted. Consists of plain shapes, without
/// the game's cameras, pictures or templates, which may be what failed.
/// </summary>
public sealed class FullScreenError : Component
{
    const float TextSize = 36, CardWidth = 1180, Rim = 28, Line = 6, Radius = 66;

    static readonly Color ground = Color.Parse("#1A0F3C"), ink = Color.Parse("#23165E"), text = Color.Parse("#4A3A78"),
        brass = Color.Parse("#FFC93C");
    static readonly (Color Upper, Color Lower) lacquer = (Color.Parse("#7C6BE0"), Color.Parse("#4A3AA6")),
        paper = (Color.Parse("#FFFCF4"), Color.Parse("#FFEBCF"));

    [NotAuthored] public static string? CurrentMessage { get; private set; }

    Label? message;

    public static void ShowErrorMessage(string message)
    {
        CurrentMessage = message;
        if (Scenes.Find<FullScreenError>() is null) new SceneObject("Fullscreen Error message").AddComponent<FullScreenError>();
    }

    public static void ClearErrorMessage()
    {
        foreach (var shown in Scenes.FindAll<FullScreenError>(includeInactive: true)) Destroy(shown.Object);
        CurrentMessage = null;
    }

    protected override void Awake()
    {
        var camera = new SceneObject("Camera", Object).AddComponent<Camera>();
        (camera.Order, camera.Layers, camera.BackgroundColor) = (int.MaxValue, Layer.Debug, ground);
        var canvas = Add("Canvas", Object);
        canvas.AddComponent<Canvas>().Camera = camera;
        canvas.AddComponent<CanvasScaler>();
        Add("Cover", canvas).AddComponent<Image>().Color = ground;
        AddCard(canvas);
    }

    /// <summary>A sheet of paper in a lacquered frame, as high as the message; a very long one is scaled down.</summary>
    void AddCard(SceneObject canvas)
    {
        var card = Add("Card", canvas);
        card.Rect!.Place($"center 0 0 {CardWidth}x100");
        var column = card.AddComponent<VerticalLayoutGroup>();
        (column.ControlsWidth, column.ControlsHeight, column.ExpandsWidth, column.Padding) = (true, true, true, new(96, 96, 96, 96));
        card.AddComponent<ContentSizeFitter>().Vertical = SizeFit.Preferred;
        card.AddComponent<ScaleToFit>();
        AddShape(card, 0, lacquer, ink);
        AddShape(card, Rim, paper, brass);
        message = Add("Message", card).AddComponent<Label>();
        (message.FontSize, message.Color, message.HasTags, message.Text) = (TextSize, text, false, CurrentMessage ?? "");
    }

    static void AddShape(SceneObject card, float inset, (Color Upper, Color Lower) fill, Color line)
    {
        var part = Add("Shape", card);
        part.AddComponent<LayoutElement>().IgnoresLayout = true;
        part.Rect!.Fill(inset, inset, inset, inset);
        var shape = part.AddComponent<Shape>();
        (shape.Color, shape.LowerColor) = (fill.Upper, fill.Lower);
        (shape.OutlineColor, shape.OutlineWidth, shape.CornerRadius) = (line, Line, Radius - inset);
    }

    static SceneObject Add(string name, SceneObject parent)
    {
        var added = new SceneObject(name, parent, isInterface: true) { Layer = Layer.Debug };
        added.Rect!.Fill();
        return added;
    }

    protected override void LateUpdate()
    {
        if (message != null) message.Text = CurrentMessage ?? "";
    }
}
