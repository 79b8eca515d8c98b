using Engine;

namespace Larkspur.Widgets;

/// <summary>Takes square pictures of a camera's view for sharing.</summary>
public sealed class ShareScreenSet : Component
{
    static ShareScreenSet? inst;

    public Camera cam = null!;
    public Label? scoreText;

    public static ShareScreenSet? Inst => inst.OrNull();

    protected override void Awake() => inst = this;

    /// <summary>Returns a square picture as wide as the screen; the caller must destroy it.</summary>
    public BitmapPicture TakeScreenShot() => cam.RenderToPicture(Screen.Width, Screen.Width);
}
