using System.Numerics;
using SkiaSharp;

namespace Engine;

public sealed partial class Painter
{
    readonly SKPaint paint = new() { IsAntialias = true };

    /// <summary>Draws a sprite stretched to a rectangle. A missing or destroyed sprite draws nothing.</summary>
    public void DrawSprite(Sprite? sprite, Rectangle at, Color tint, bool flipX = false, bool flipY = false, Material? material = null)
    {
        if (sprite == null || sprite.Picture.IsDestroyed || at.IsEmpty) return;
        DrawPart(sprite, sprite.Part, at, tint, flipX, flipY, material);
    }

    /// <summary>Stretches a sprite's middle and keeps the size of its borders.</summary>
    /// <param name="unitsPerPixel">Units of the current space that one pixel of the picture takes: 1 on a canvas.</param>
    public void DrawSliced(Sprite? sprite, Rectangle at, Color tint, float unitsPerPixel = 1, bool fillsCentre = true, Material? material = null)
    {
        if (sprite == null || sprite.Picture.IsDestroyed || at.IsEmpty) return;
        var border = sprite.Border;
        if (border.IsNone) { DrawPart(sprite, sprite.Part, at, tint, false, false, material); return; }
        // Borders that don't fit shrink together.
        float fit = unitsPerPixel * Math.Min(1, Math.Min(at.Width / ((border.Left + border.Right) * unitsPerPixel), at.Height / ((border.Top + border.Bottom) * unitsPerPixel)));
        var part = sprite.Part;
        Span<float> fromX = [part.Left, part.Left + border.Left, part.Right - border.Right, part.Right];
        Span<float> fromY = [part.Bottom, part.Bottom + border.Bottom, part.Top - border.Top, part.Top];
        Span<float> toX = [at.Left, at.Left + border.Left * fit, at.Right - border.Right * fit, at.Right];
        Span<float> toY = [at.Bottom, at.Bottom + border.Bottom * fit, at.Top - border.Top * fit, at.Top];
        for (int row = 0; row < 3; row++)
            for (int column = 0; column < 3; column++)
            {
                if (row == 1 && column == 1 && !fillsCentre) continue;
                var from = Rectangle.Between(new(fromX[column], fromY[row]), new(fromX[column + 1], fromY[row + 1]));
                var to = Rectangle.Between(new(toX[column], toY[row]), new(toX[column + 1], toY[row + 1]));
                if (!from.IsEmpty && !to.IsEmpty) DrawPart(sprite, from, to, tint, false, false, material);
            }
    }

    /// <summary>Repeats a sprite at its own size from the lower left corner on.</summary>
    public void DrawTiled(Sprite? sprite, Rectangle at, Color tint, float unitsPerPixel = 1, Material? material = null)
    {
        if (sprite == null || sprite.Picture.IsDestroyed || at.IsEmpty) return;
        var size = sprite.PixelSize * unitsPerPixel;
        for (float y = at.Bottom; y < at.Top - 1e-4f; y += size.Y)
            for (float x = at.Left; x < at.Right - 1e-4f; x += size.X)
            {
                float width = Math.Min(size.X, at.Right - x), height = Math.Min(size.Y, at.Top - y);
                var from = new Rectangle(sprite.Part.X, sprite.Part.Y, width / unitsPerPixel, height / unitsPerPixel);
                DrawPart(sprite, from, new(x, y, width, height), tint, false, false, material);
            }
    }

    /// <summary>Draws the share of a sprite that <paramref name="amount"/> uncovers: bars and dials.</summary>
    public void DrawFilled(Sprite? sprite, Rectangle at, Color tint, Fill fill, float amount, Material? material = null)
    {
        if (sprite == null || sprite.Picture.IsDestroyed || at.IsEmpty || !(amount > 0)) return;
        if (amount >= 1) { DrawSprite(sprite, at, tint, material: material); return; }
        if (fill is Fill.Clockwise or Fill.CounterClockwise)
        {
            // A sector from the top that reaches beyond the corners.
            float reach = at.Size.Length();
            var circle = Down(Rectangle.Around(at.Center, new(reach * 2, reach * 2)));
            using var sector = new SKPathBuilder();
            sector.MoveTo(at.Center.X, -at.Center.Y);
            sector.ArcTo(circle, -90, (fill == Fill.Clockwise ? 360 : -360) * amount, false);
            sector.Close();
            using var path = sector.Detach();
            var canvas = Canvas;
            canvas.Save();
            canvas.ClipPath(path, SKClipOperation.Intersect, antialias: true);
            DrawSprite(sprite, at, tint, material: material);
            PopClip();
            return;
        }
        Rectangle Share(Rectangle whole) => fill switch
        {
            Fill.FromLeft => whole with { Width = whole.Width * amount },
            Fill.FromRight => whole with { X = whole.Right - whole.Width * amount, Width = whole.Width * amount },
            Fill.FromBottom => whole with { Height = whole.Height * amount },
            _ => whole with { Y = whole.Top - whole.Height * amount, Height = whole.Height * amount },
        };
        DrawPart(sprite, Share(sprite.Part), Share(at), tint, false, false, material);
    }

    /// <summary>Draws many small copies of one sprite, each with its own place, turn, size and colour: particles.</summary>
    public void DrawStamps(Sprite? sprite, ReadOnlySpan<Stamp> stamps, Blend blend = Blend.Cover)
    {
        if (sprite == null || sprite.Picture.IsDestroyed) return;
        paint.BlendMode = blend == Blend.Add ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        foreach (ref readonly var stamp in stamps)
        {
            var canvas = Canvas;
            canvas.Save();
            canvas.Translate(stamp.Position.X, -stamp.Position.Y);
            canvas.RotateDegrees(-stamp.Rotation);
            DrawPart(sprite, sprite.Part, Rectangle.Around(default, stamp.Size), stamp.Color, false, false, null);
            canvas.Restore();
        }
        paint.BlendMode = SKBlendMode.SrcOver;
    }

    public void DrawRect(Rectangle at, Color color)
    {
        color.a *= Opacity;
        paint.Color = color.ToSkia();
        Canvas.DrawRect(Down(at), paint);
    }

    void DrawPart(Sprite sprite, Rectangle part, Rectangle at, Color tint, bool flipX, bool flipY, Material? material)
    {
        tint.a *= Opacity;
        if (tint.a <= 0) return;
        var picture = sprite.Picture;
        float scale = PixelsPerUnit * at.Width / part.Width;
        int width = Math.Clamp((int)MathF.Round(picture.Size.X * scale), 1, 4096), height = Math.Clamp((int)MathF.Round(picture.Size.Y * scale), 1, 4096);
        var image = picture.Render(width, height);
        float across = image.Width / picture.Size.X, up = image.Height / picture.Size.Y;
        var from = new SKRect(part.Left * across, image.Height - part.Top * up, part.Right * across, image.Height - part.Bottom * up);
        var canvas = Canvas;
        if (flipX || flipY)
        {
            canvas.Save();
            canvas.Scale(flipX ? -1 : 1, flipY ? -1 : 1, at.Center.X, -at.Center.Y);
        }
        paint.Color = SKColors.White.WithAlpha(tint.ToSkia().Alpha);
        bool isTinted = tint.r != 1 || tint.g != 1 || tint.b != 1;
        if (isTinted) paint.ColorFilter = SKColorFilter.CreateBlendMode(tint.WithAlpha(1).ToSkia(), SKBlendMode.Modulate);
        canvas.DrawImage(image, from, Down(at), new SKSamplingOptions(SKFilterMode.Linear), paint);
        if (isTinted) paint.ColorFilter = null;
        if (flipX || flipY) canvas.Restore();
    }
}
