using System.Numerics;

namespace Engine;

/// <summary>A sprite that fills its rectangle; without a sprite, plain colour.</summary>
public sealed class Image : Graphic, ILayoutElement
{
    static readonly Material light = MakeLight();

    Sprite? sprite;
    float fillAmount = 1;
    Material? copied;

    /// <summary>Replaces the sprite while a control shows its state.</summary>
    internal Sprite? StateSprite;

    /// <summary>Draws it slightly brighter, while the pointer is over its control.</summary>
    internal bool IsLit;

    public Sprite? Sprite
    {
        get => sprite;
        set
        {
            if (ReferenceEquals(sprite, value)) return;
            sprite = value;
            if (Object is { } holder && holder.Rect is { } rect) Layouts.Request(rect);
        }
    }

    public ImageKind Kind;

    /// <summary>The colour that the drawing leaves open, such as that of a folder or a tag; null keeps the drawing's own.</summary>
    public Color? Ink;

    /// <summary>Keeps the sprite's aspect ratio, centred in the rectangle.</summary>
    public bool PreservesAspect;

    /// <summary>Whether a sliced image draws its middle.</summary>
    public bool FillsCentre = true;

    /// <summary>Units per pixel of a sliced or tiled sprite.</summary>
    public float UnitsPerPixel = 1;

    public Fill Fill;

    /// <summary>From nothing (0) to all (1), for <see cref="ImageKind.Filled"/>.</summary>
    public float FillAmount { get => fillAmount; set => fillAmount = Math.Clamp(value, 0, 1); }

    /// <summary>Where a circular fill starts, in degrees clockwise from the top.</summary>
    public float FillStart;

    /// <summary>This image's own copy of the material, made on first use, so that its settings affect nothing else.</summary>
    public Material OwnMaterial
    {
        get
        {
            if (copied is null || !ReferenceEquals(Material, copied)) Material = copied = Material.OrNull()?.Copy() ?? new Material();
            return copied;
        }
    }

    public LayoutWish GetWish(int axis)
    {
        if (sprite == null) return default;
        var border = sprite.Border;
        // A sliced picture can shrink to its borders, and grows to any size.
        if (KindFor(sprite) == ImageKind.Sliced)
            return new(Preferred: UnitsPerPixel * (axis == 0 ? border.Left + border.Right : border.Top + border.Bottom));
        return new(Preferred: sprite.PixelSize[axis]);
    }

    /// <summary>What a shader draws if there is no picture.</summary>
    static Sprite Blank => field ??= new(BitmapPicture.Plain(Color.White));

    protected internal override void Paint(Painter painter)
    {
        var area = Area;
        var tint = Color * StateTint;
        var shown = StateSprite.OrNull() ?? sprite ?? (Material is { Shader.Length: > 0 } ? Blank : null);
        if (shown is null)
        {
            painter.DrawRect(area, tint);
            return;
        }
        if (shown.IsDestroyed) return;
        if (Ink is { } ink) shown = shown.Inked(ink);
        if (PreservesAspect) area = Fit(area, shown.PixelSize);
        var material = Material ?? (IsLit ? light : null);
        switch (KindFor(shown))
        {
            case ImageKind.Sliced: painter.DrawSliced(shown, area, tint, UnitsPerPixel, FillsCentre, material); break;
            case ImageKind.Tiled: painter.DrawTiled(shown, area, tint, UnitsPerPixel, material); break;
            case ImageKind.Filled: painter.DrawFilled(shown, area, tint, Fill, fillAmount, material, FillStart); break;
            default: painter.DrawSprite(shown, area, tint, material: material); break;
        }
    }

    static Material MakeLight()
    {
        var made = new Material("Brightness");
        made.SetFloat("_Brightness", 1.12f);
        return made;
    }

    ImageKind KindFor(Sprite shown) =>
        Kind != ImageKind.Auto ? Kind : shown.Border.IsNone || PreservesAspect ? ImageKind.Stretched : ImageKind.Sliced;

    internal static Rectangle Fit(Rectangle area, Vector2 shape)
    {
        if (shape.X <= 0 || shape.Y <= 0) return area;
        return Rectangle.Around(area.Center, shape * Math.Min(area.Width / shape.X, area.Height / shape.Y));
    }
}

/// <summary>How an image fills its rectangle.</summary>
public enum ImageKind
{
    /// <summary>Sliced if the sprite has borders, otherwise stretched.</summary>
    Auto,

    Stretched,

    /// <summary>The sprite's borders keep their size.</summary>
    Sliced,

    /// <summary>Repeated at its own size.</summary>
    Tiled,

    /// <summary>Uncovered up to an amount, along a line or around a circle.</summary>
    Filled,
}

/// <summary>Shows a whole picture or part of one: a photo, a camera's view, a scrolling pattern.</summary>
public sealed class RawImage : Graphic
{
    Picture? picture;
    Rectangle part = new(0, 0, 1, 1);
    Sprite? shown;

    public Picture? Picture
    {
        get => picture;
        set { picture = value; shown = null; }
    }

    /// <summary>In fractions of the picture, from its lower left corner.</summary>
    public Rectangle Part
    {
        get => part;
        set { if (part != value) { part = value; shown = null; } }
    }

    protected internal override void Paint(Painter painter)
    {
        if (picture == null) return;
        var size = picture.Size;
        shown ??= new(picture, new(part.X * size.X, part.Y * size.Y, part.Width * size.X, part.Height * size.Y));
        painter.DrawSprite(shown, Area, Color * StateTint, material: Material);
    }
}
