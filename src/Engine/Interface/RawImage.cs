namespace Engine;

/// <summary>Shows a part of a whole picture: a photo, what a camera saw, a pattern that moves on.</summary>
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
