namespace Engine;

public sealed partial class Painter
{
    /// <summary>Stretches a sprite's middle and keeps the size of its borders.</summary>
    /// <param name="unitsPerPixel">Units of the current space that one pixel of the picture takes: 1 on a canvas.</param>
    public void DrawSliced(Sprite? sprite, Rectangle at, Color tint, float unitsPerPixel = 1, bool fillsCentre = true, Material? material = null)
    {
        if (!CanDraw(sprite, at)) return;
        var stretched = sprite!.Border.IsNone ? sprite : sprite.Stretch(at.Size / unitsPerPixel, fillsCentre);
        DrawPart(stretched, stretched.Part, at, tint, false, false, material);
    }

    /// <summary>Repeats a sprite at its own size from the lower left corner on.</summary>
    public void DrawTiled(Sprite? sprite, Rectangle at, Color tint, float unitsPerPixel = 1, Material? material = null)
    {
        if (!CanDraw(sprite, at)) return;
        var size = sprite!.PixelSize * unitsPerPixel;
        JoinsNeighbours = true;
        for (float y = at.Bottom; y < at.Top - 1e-4f; y += size.Y)
            for (float x = at.Left; x < at.Right - 1e-4f; x += size.X)
            {
                float width = Math.Min(size.X, at.Right - x), height = Math.Min(size.Y, at.Top - y);
                var part = new Rectangle(sprite.Part.X, sprite.Part.Y, width / unitsPerPixel, height / unitsPerPixel);
                DrawPart(sprite, part, new(x, y, width, height), tint, false, false, material);
            }
        JoinsNeighbours = false;
    }
}
