using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Draws what the cameras see, where there is something to draw to.</summary>
public static class Display
{
    static readonly DrawList seen = new();
    static readonly List<Painter> painters = [];

    static readonly Painter backdropPainter = new();

    /// <summary>Fills what lies beyond the screen in very wide or very high windows.</summary>
    public static Color BackdropColor { get; set; } = Color.Black;

    /// <summary>Covers the window behind the screen, as strongly as <see cref="BackdropTint"/> says; null leaves the plain colour.</summary>
    public static Sprite? Backdrop { get; set; }

    public static Color BackdropTint { get; set; } = Color.White;

    /// <summary>Where frames go; null in tests and tools, which ask for pictures instead.</summary>
    internal static DrawTarget? Target { get; set; }

    internal static void Draw()
    {
        if (Target is not { } target) return;
        Rasters.BeginFrame();
        if (target.IsOnGpu) TextureAtlas.PackWaiting();
        Paint(target);
        Visual.TellUnseen();
        if (target.IsOnGpu) Rehearsal.Step();
    }

    /// <summary>The whole screen as a picture, drawn by all cameras without a window. The caller owns it.</summary>
    /// <param name="scale">How many times as wide and high as the screen it is, and as sharp.</param>
    public static BitmapPicture RenderToPicture(int scale = 1)
    {
        var info = new SKImageInfo(Screen.Width * scale, Screen.Height * scale, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        using var surface = SKSurface.Create(info);
        Paint(new(surface.Canvas, IsOnGpu: false, surface), isPhoto: true, scale);
        return new(surface.Snapshot(), "Screen");
    }

    static void PaintBackdrop(DrawTarget target)
    {
        if (Backdrop == null) return;
        var window = Screen.WindowSize;
        backdropPainter.Begin(target.Canvas, Matrix3x2.CreateScale(1, -1) * Matrix3x2.CreateTranslation(window / 2), target.IsOnGpu, Layer.All);
        backdropPainter.Enter(Matrix4x4.Identity);
        var size = Backdrop.PixelSize;
        backdropPainter.DrawSprite(Backdrop, Rectangle.Around(default, size * MathF.Max(window.X / size.X, window.Y / size.Y)), BackdropTint);
        backdropPainter.Finish();
    }

    static void Paint(DrawTarget target, bool isPhoto = false, int scale = 1)
    {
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
            painter.IsPhoto = isPhoto;
            painter.IsResting = camera.LastView == view;
            (painter.Surface, painter.SurfacePixels) = (target.Surface, target.Pixels);
            seen.Paint(painter);
            painter.Finish();
            if (!isPhoto) camera.LastView = view;
        }
        canvas.RestoreToCount(1);
    }
}
