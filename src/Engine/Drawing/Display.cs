using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Draws what the cameras see, if there is a target to draw to.</summary>
public static class Display
{
    /// <summary>After this many frames, everything is drawn at once: a picture that keeps changing size would never be ready.</summary>
    const int MostFramesIncomplete = 30;

    /// <summary>An opacity that a fade-in passes after a few frames.</summary>
    const float Faint = 0.7f;

    static readonly DrawList seen = new();
    static readonly List<Painter> painters = [];

    static readonly Painter backdropPainter = new();

    static int framesIncomplete;

    /// <summary>Fills the area around the screen in very wide or very tall windows.</summary>
    public static Color BackdropColor { get; set; } = Color.Black;

    /// <summary>
    /// Covers the window behind the screen, tinted with <see cref="BackdropTint"/>; null leaves the plain colour.
    /// </summary>
    public static Sprite? Backdrop { get; set; }

    public static Color BackdropTint { get; set; } = Color.White;

    /// <summary>
    /// Set while the game is hidden behind a cover picture. New pictures are then drawn in the background, without delaying frames.
    /// </summary>
    public static bool IsCovered { get; set; }

    /// <summary>Whether the last frame was drawn completely, so that a cover may open.</summary>
    public static bool IsComplete => framesIncomplete == 0 || Target is null;

    /// <summary>Where frames are drawn; null in tests and tools, which request pictures instead.</summary>
    internal static DrawTarget? Target { get; set; }

    internal static void Draw()
    {
        if (Target is not { } target) return;
        Rasters.BeginFrame();
        if (target.IsOnGpu) TextureAtlas.PackWaiting();
        framesIncomplete = Paint(target) ? framesIncomplete + 1 : 0;
        Visual.TellUnseen();
        if (target.IsOnGpu) Rehearsal.Step();
    }

    /// <summary>Completes once everything visible has been drawn; immediately if nothing is ever left out.</summary>
    public static async Task WaitUntilComplete()
    {
        if (Target is null || Background.RunsInline) return;
        await Wait.EndOfFrame();
        await Wait.Until(static () => IsComplete);
    }

    /// <summary>The whole screen as a picture, drawn by all cameras without a window. The caller owns it.</summary>
    /// <param name="scale">The picture's resolution as a multiple of the screen's.</param>
    public static BitmapPicture RenderToPicture(int scale = 1)
    {
        var info = new SKImageInfo(Screen.Width * scale, Screen.Height * scale, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        using var surface = SKSurface.Create(info);
        Paint(new(surface.Canvas, IsOnGpu: false, surface), isPhoto: true, scale);
        return new(surface.Snapshot(), "Screen");
    }

    /// <summary>
    /// The screen as the window shows it, from existing pixels: many times faster than a sharp picture. What the GPU has drawn stays in
    /// its memory, as reading it back would hold up a frame. The caller owns it.
    /// </summary>
    public static Picture TakeStill()
    {
        if (Target is not { } window) return RenderToPicture();
        var size = Screen.WindowSize;
        var info = new SKImageInfo((int)size.X, (int)size.Y, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        using var surface = window.IsOnGpu ? SKSurface.Create(TextureAtlas.Gpu, budgeted: true, info) : SKSurface.Create(info);
        Paint(new(surface.Canvas, window.IsOnGpu, surface));
        var screen = SKRectI.Create(Screen.OffsetX, Screen.OffsetFromTop, Screen.Width, Screen.Height);
        return new BakedPicture(Screen.FillsWindow ? surface.Snapshot() : surface.Snapshot(screen), "Screen");
    }

    internal static void Reset() => (IsCovered, framesIncomplete) = (false, 0);

    static void PaintBackdrop(DrawTarget target)
    {
        if (Backdrop == null) return;
        var window = Screen.WindowSize;
        backdropPainter.Begin(target.Canvas, Matrix3x2.CreateScale(1, -1) * Matrix3x2.CreateTranslation(window / 2),
            target.IsOnGpu, Layer.All);
        backdropPainter.Enter(Matrix4x4.Identity);
        var size = Backdrop.PixelSize;
        backdropPainter.DrawSprite(Backdrop,
            Rectangle.Around(default, size * MathF.Max(window.X / size.X, window.Y / size.Y)), BackdropTint);
        backdropPainter.Finish();
    }

    /// <returns>Whether any pictures were left out because they aren't ready yet.</returns>
    static bool Paint(DrawTarget target, bool isPhoto = false, int scale = 1)
    {
        bool isUrgent = isPhoto || Background.RunsInline || framesIncomplete >= MostFramesIncomplete, leftOut = false;
        var canvas = target.Canvas;
        canvas.Clear(BackdropColor.ToSkia());
        if (!isPhoto && !Screen.FillsWindow) PaintBackdrop(target);
        seen.CollectScenes();
        Camera.Sort();
        int left = isPhoto ? 0 : Screen.OffsetX, top = isPhoto ? 0 : Screen.OffsetFromTop;
        canvas.Save();
        canvas.ClipRect(SKRect.Create(left, top, Screen.Width * scale, Screen.Height * scale));
        for (int i = 0; i < Camera.All.Count; i++)
        {
            var camera = Camera.All[i];
            if (camera.Clear == CameraClear.Color) canvas.Clear(camera.BackgroundColor.ToSkia());
            var view = camera.View(Screen.Width * scale, Screen.Height * scale);
            view.M31 += left;
            view.M32 += top;
            if (painters.Count == i) painters.Add(new());
            var painter = painters[i];
            painter.Begin(canvas, view, target.IsOnGpu, camera.Layers);
            (painter.IsPhoto, painter.WaitsBelow) = (isPhoto, isUrgent ? 0 : IsCovered ? float.MaxValue : Faint);
            painter.IsResting = camera.LastView == view;
            (painter.Surface, painter.SurfacePixels) = (target.Surface, target.Pixels);
            seen.Paint(painter);
            painter.Finish();
            leftOut |= painter.HasLeftOut;
            if (!isPhoto) camera.LastView = view;
        }
        canvas.RestoreToCount(1);
        return leftOut;
    }
}
