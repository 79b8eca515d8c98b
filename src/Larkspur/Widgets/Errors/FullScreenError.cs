using Engine;

namespace Larkspur.Widgets;

/// <summary>Covers the whole screen with a message, for failures after which nothing else can be trusted.</summary>
public sealed class FullScreenError : Component
{
    const float TextSize = 30;

    [NotAuthored] public static string? CurrentMessage { get; private set; }

    Label? text;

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
        // It has its own camera and needs nothing of the game's screens, which may be what failed.
        var camera = new SceneObject("Camera", Object).AddComponent<Camera>();
        camera.Order = int.MaxValue;
        camera.Layers = Layer.Debug;
        var canvas = new SceneObject("Canvas", Object, isInterface: true) { Layer = Layer.Debug };
        canvas.AddComponent<Canvas>().Camera = camera;
        canvas.AddComponent<CanvasScaler>();
        var cover = new SceneObject("Cover", canvas, isInterface: true) { Layer = Layer.Debug };
        cover.Rect!.Fill();
        cover.AddComponent<Image>().Color = Color.Black;
        var message = new SceneObject("Message", cover, isInterface: true) { Layer = Layer.Debug };
        message.Rect!.Fill(24, 24, 24, 24);
        text = message.AddComponent<Label>();
        text.FontSize = TextSize;
        text.HasTags = false;
        text.Text = CurrentMessage ?? "";
    }

    protected override void LateUpdate()
    {
        if (text != null) text.Text = CurrentMessage ?? "";
    }
}
