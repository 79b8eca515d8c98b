using Engine;

namespace Larkspur.Widgets;

/// <summary>Takes square pictures of what a camera sees, to be shared.</summary>
public sealed class ShareScreenSet : Component
{
    static ShareScreenSet? inst;

    public Camera cam = null!;
    public Label? scoreText;

    public static ShareScreenSet? Inst => inst.OrNull();

    protected override void Awake() => inst = this;

    /// <summary>A picture as wide and high as the screen is wide; whoever asks for it destroys it.</summary>
    public BitmapPicture TakeScreenShot() => cam.RenderToPicture(Screen.Width, Screen.Width);
}
