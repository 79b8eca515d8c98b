using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Paints the static content below its object once, then shows the result as a single picture: a background with cells and frame,
/// panels with gradients. The pixels are rendered in the background. Call <see cref="Refresh"/> after changing anything below.
/// </summary>
public sealed class BakedLayer : Visual
{
    const int FramesUntilRebaked = 6;

    /// <summary>Once a blur spans this many pixels, a higher resolution looks no better.</summary>
    const float SoftPixels = 2;

    readonly DrawList below = new();
    BakedPicture? picture;
    (Task<SKImage> Pixels, Rectangle Area, float PixelsPerUnit)? baking;
    Rectangle area;
    float pixelsPerUnit, wantedPixelsPerUnit;
    int wantedSince;
    bool isEmpty;

    /// <summary>The area it shows, in its own space; if empty, the known bounds of everything below.</summary>
    public Rectangle Area;

    /// <summary>How far colours spread, in its own units; takes effect at the next repaint.</summary>
    public float Blur;

    /// <summary>Below 1, the sharp originals show through the picture, so that a blur can fade in and out.</summary>
    public float Strength = 1;

    protected internal override bool PaintsTree => true;

    public override Rectangle? LocalBounds => picture != null ? area : null;

    /// <summary>Repaints everything the next time it is shown.</summary>
    public void Refresh()
    {
        Destroy(picture);
        (picture, baking) = (null, null);
    }

    protected internal override void OnDisable() => Refresh();

    protected internal override void Paint(Painter painter)
    {
        float wanted = Blur > 0 ? MathF.Min(painter.PixelsPerUnit, SoftPixels / Blur) : painter.PixelsPerUnit;
        if (painter.IsPhoto && Blur <= 0)
        {
            PaintUnbaked(painter);
            return;
        }
        if (wanted != wantedPixelsPerUnit) (wantedPixelsPerUnit, wantedSince) = (wanted, Rasters.Frame);
        bool hasOutgrown = wanted != pixelsPerUnit && (painter.IsPhoto || Rasters.Frame - wantedSince >= FramesUntilRebaked);
        bool isUrgent = painter.IsPhoto || Background.RunsInline;
        if ((picture == null || hasOutgrown) && (baking is null || isUrgent)) BeginBaking(wanted, isUrgent);
        if (baking is { Pixels.IsCompleted: true } baked)
        {
            Refresh();
            (picture, area, pixelsPerUnit) = (new(baked.Pixels.GetAwaiter().GetResult(), Name), baked.Area, baked.PixelsPerUnit);
        }
        if (picture != null && Strength < 1)
        {
            PaintUnbaked(painter);
            painter.Enter(Transform);
        }
        if (picture != null) painter.DrawSprite(picture.Sprite, area, Color.WithAlpha(Color.a * Strength), material: Material);
        else if (!isEmpty && !painter.MayWait(1)) PaintUnbaked(painter);
        painter.HasLeftOut |= picture == null && !isEmpty;
    }

    void PaintUnbaked(Painter painter)
    {
        below.CollectTree(Object, except: this);
        if (Color.a < 1) painter.BeginLayer(Color.a);
        below.Paint(painter);
        if (Color.a < 1) painter.EndLayer();
    }

    /// <summary>Records what to paint, which is quick. Unless it is urgent, it gives up while a picture below isn't ready.</summary>
    void BeginBaking(float wanted, bool isUrgent)
    {
        below.CollectTree(Object, except: this);
        var shown = !Matrix4x4.Invert(Transform.LocalToWorld, out var toLocal) ? default : Area.IsEmpty ? below.FindBounds(toLocal) : Area;
        isEmpty = shown.IsEmpty;
        if (isEmpty) return;
        int PixelsOf(float units) => Math.Max(1, (int)MathF.Ceiling(units * wanted - 0.01f));
        int width = PixelsOf(shown.Width), height = PixelsOf(shown.Height);
        shown = new(shown.X, shown.Top - height / wanted, width / wanted, height / wanted);
        var toPixels = new Matrix3x2(toLocal.M11, toLocal.M12, toLocal.M21, toLocal.M22, toLocal.M41, toLocal.M42)
            * Matrix3x2.CreateTranslation(-shown.X, -shown.Top) * Matrix3x2.CreateScale(wanted, -wanted);
        using var recorder = new SKPictureRecorder();
        var canvas = recorder.BeginRecording(SKRect.Create(width, height));
        var painter = new Painter(canvas, toPixels, isOnGpu: false) { IsPhoto = true, WaitsBelow = isUrgent ? 0 : float.MaxValue };
        below.Paint(painter);
        painter.Finish();
        if (painter.HasLeftOut) return;
        baking = (Recordings.Draw(recorder.EndRecording(), width, height, isUrgent, Blur * wanted), shown, wanted);
    }
}

/// <summary>The painted result, at the one size it was made for. Its pixels may be on the GPU.</summary>
sealed class BakedPicture : Picture
{
    readonly SKImage pixels;

    public BakedPicture(SKImage pixels, string name)
    {
        this.pixels = pixels;
        Name = name;
        Sprite = new(this);
    }

    public Sprite Sprite { get; }

    public override Vector2 Size => new(pixels.Width, pixels.Height);

    internal override SKImage Render(int width, int height) => pixels;

    internal override bool Keeps(SKImage rendered) => true;

    private protected override void DestroyNow()
    {
        base.DestroyNow();
        pixels.Dispose();
    }
}
