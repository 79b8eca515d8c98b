using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Paints all that stands still below its object once, and then shows the result as one picture: a background with cells
/// and frame, panels with their gradients. Call <see cref="Refresh"/> when something below has changed.
/// </summary>
public sealed class BakedLayer : Visual
{
    const int FramesUntilRebaked = 6;

    readonly DrawList below = new();
    BakedPicture? picture;
    Rectangle area;
    float pixelsPerUnit, wantedPixelsPerUnit;
    int wantedSince;

    /// <summary>The part of its own space that it shows; without a size, all that is known to lie below.</summary>
    public Rectangle Area;

    /// <summary>How far colours spread, in units of its own space, from the next time that it is painted anew.</summary>
    public float Blur;

    protected internal override bool PaintsTree => true;

    public override Rectangle? LocalBounds => picture != null ? area : null;

    /// <summary>Paints everything anew when it is next shown.</summary>
    public void Refresh()
    {
        Destroy(picture);
        picture = null;
    }

    protected internal override void OnDisable() => Refresh();

    protected internal override void Paint(Painter painter)
    {
        float wanted = painter.PixelsPerUnit;
        if (painter.IsPhoto && Blur <= 0)
        {
            below.CollectTree(Object, except: this);
            if (Color.a < 1) painter.BeginLayer(Color.a);
            below.Paint(painter);
            if (Color.a < 1) painter.EndLayer();
            return;
        }
        if (wanted != wantedPixelsPerUnit) (wantedPixelsPerUnit, wantedSince) = (wanted, Rasters.Frame);
        bool hasOutgrown = wanted != pixelsPerUnit && (painter.IsPhoto || Rasters.Frame - wantedSince >= FramesUntilRebaked);
        if (picture == null || hasOutgrown) Bake(wanted);
        if (picture != null) painter.DrawSprite(picture.Sprite, area, Color, material: Material);
    }

    void Bake(float wanted)
    {
        Refresh();
        below.CollectTree(Object, except: this);
        if (!Matrix4x4.Invert(Transform.LocalToWorld, out var toLocal)) return;
        area = Area.IsEmpty ? below.FindBounds(toLocal) : Area;
        if (area.IsEmpty) return;
        int width = Math.Max(1, (int)MathF.Ceiling(area.Width * wanted - 0.01f)), height = Math.Max(1,
            (int)MathF.Ceiling(area.Height * wanted - 0.01f));
        area = new(area.X, area.Top - height / wanted, width / wanted, height / wanted);
        var toPixels = new Matrix3x2(toLocal.M11, toLocal.M12, toLocal.M21, toLocal.M22, toLocal.M41, toLocal.M42)
            * Matrix3x2.CreateTranslation(-area.X, -area.Top) * Matrix3x2.CreateScale(wanted, -wanted);
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        if (surface is null) return;
        surface.Canvas.Clear(SKColors.Transparent);
        var painter = new Painter(surface.Canvas, toPixels, isOnGpu: false) { IsPhoto = true };
        below.Paint(painter);
        painter.Finish();
        pixelsPerUnit = wanted;
        if (Blur > 0)
        {
            using var sharp = surface.Snapshot();
            picture = new(BitmapPicture.Blur(sharp, Blur * wanted), Name);
        }
        else picture = new(surface.Snapshot(), Name);
    }
}

/// <summary>The pixels of a baked layer at the one size for which they were made.</summary>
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
