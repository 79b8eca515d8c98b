using System.Numerics;
using SkiaSharp;

namespace Engine;

public sealed partial class Painter
{
    /// <summary>In pixels. Up to this width, the CPU copies particles without stretching them.</summary>
    const float LargestWholeSize = 96;

    /// <summary>
    /// Draws many small copies of one sprite, such as particles, each with its own position, rotation, size and colour. On the CPU,
    /// upright copies are rounded to whole pixels, whole sizes and slightly fewer colours, which makes them many times faster.
    /// </summary>
    public void DrawStamps(Sprite? sprite, ReadOnlySpan<Stamp> stamps, Blend blend = Blend.Cover)
    {
        if (sprite == null || sprite.Picture.IsDestroyed || stamps.IsEmpty) return;
        var mode = blend == Blend.Add ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        if (IsOnGpu) StampFromAtlas(sprite, stamps, mode);
        else StampPixels(sprite, stamps, mode);
    }

    void StampFromAtlas(Sprite sprite, ReadOnlySpan<Stamp> stamps, SKBlendMode mode)
    {
        float largest = 0;
        foreach (ref readonly var stamp in stamps) largest = Math.Max(largest, stamp.Size.X);
        var raster = FindStamp(sprite, StretchedSize(largest * PixelsPerUnit), out _);      // one picture serves all copies
        var from = Pixels(raster, sprite.Picture, sprite.Part);
        bool isHeld = TextureAtlas.Holds(raster);
        var onPage = from;
        if (isHeld) onPage.Offset(raster.PlaceOnPage);
        float determinant = space.ScaleX * space.ScaleY - space.SkewX * space.SkewY;
        float turn = MathF.Atan2(space.SkewY, space.ScaleX) * (180 / MathF.PI);
        foreach (ref readonly var stamp in stamps)
        {
            var at = Rectangle.Around(stamp.Position, stamp.Size);
            var tint = stamp.Color;
            tint.a *= Opacity;
            if (!(tint.a > 0) || at.IsEmpty || IsOutside(at.Inflate(stamp.Size.X / 4))) continue;
            if (!isHeld || determinant < 0
                || MathF.Abs(stamp.Size.X * from.Height - stamp.Size.Y * from.Width) > 0.02f * stamp.Size.X * from.Height)
            {
                DrawTurnedStamp(raster, from, stamp, tint, mode);
                continue;
            }
            var centre = PixelAt(stamp.Position);
            float scale = PixelsPerUnit * stamp.Size.X / from.Width;
            var place = SKRotationScaleMatrix.CreateDegrees(
                scale, turn - stamp.Rotation, centre.X, centre.Y, from.Width / 2, from.Height / 2);
            Batch(raster.Page!, onPage, place, tint.ToSkia(), mode);
        }
    }

    void StampPixels(Sprite sprite, ReadOnlySpan<Stamp> stamps, SKBlendMode mode)
    {
        bool isUpright = space.SkewX == 0 && space.SkewY == 0;
        foreach (ref readonly var stamp in stamps)
        {
            var at = Rectangle.Around(stamp.Position, stamp.Size);
            var tint = stamp.Color;
            tint.a *= Opacity;
            if (!(tint.a > 0) || at.IsEmpty || IsOutside(at.Inflate(stamp.Size.X / 4))) continue;
            // A flash that grows across the screen would need a new picture for each size, so large copies are stretched.
            float width = PixelsPerUnit * stamp.Size.X;
            bool isLarge = width > LargestWholeSize;
            var raster = FindStamp(sprite, isLarge ? StretchedSize(width) : WholeSize(width), out bool fits);
            var from = Pixels(raster, sprite.Picture, sprite.Part);
            if (mode == SKBlendMode.Plus
                && AddLight(raster, from, Stretch(from, Rectangle.Around(default, stamp.Size), false, false) * PlaceOf(stamp), tint))
                continue;
            tint = new(Coarse(tint.r), Coarse(tint.g), Coarse(tint.b), tint.a);
            if (isLarge || !fits || !isUpright || stamp.Rotation != 0 || !IsWhole(from))
            {
                DrawTurnedStamp(raster, from, stamp, tint, mode);
                continue;
            }
            var corner = PixelAt(stamp.Position) - new Vector2(from.Width, from.Height) / 2;
            DrawOnWholePixels(raster, from, MathF.Round(corner.X), MathF.Round(corner.Y), tint, mode);
        }
    }

    /// <summary>A copy's position and rotation, with y pointing down.</summary>
    static Matrix3x2 PlaceOf(in Stamp stamp) =>
        Matrix3x2.CreateRotation(-stamp.Rotation * (MathF.PI / 180)) * Matrix3x2.CreateTranslation(stamp.Position.X, -stamp.Position.Y);

    /// <summary>A picture in which the sprite is about this many pixels wide.</summary>
    /// <param name="fits">False for a photo that doesn't have as many pixels.</param>
    static Raster FindStamp(Sprite sprite, float width, out bool fits)
    {
        float scale = width / sprite.Part.Width;
        return sprite.Picture.Rasters.Find(sprite.Picture.Size.X * scale, sprite.Picture.Size.Y * scale, mustFit: true, out fits);
    }

    void DrawTurnedStamp(Raster raster, SKRect from, in Stamp stamp, Color tint, SKBlendMode mode)
    {
        var canvas = Canvas;
        canvas.Save();
        canvas.Translate(stamp.Position.X, -stamp.Position.Y);
        canvas.RotateDegrees(-stamp.Rotation);
        canvas.DrawImage(Dip(raster, tint, mode), from, Down(Rectangle.Around(default, stamp.Size)), linear, paint);
        canvas.Restore();
    }

    /// <summary>Whole pixels up to 32, then eight sizes for each doubling.</summary>
    static float WholeSize(float pixels)
    {
        if (pixels <= 32) return Math.Max(1, MathF.Round(pixels));
        float step = MathF.Pow(2, MathF.Floor(MathF.Log2(pixels)) - 3);
        return MathF.Round(pixels / step) * step;
    }

    /// <summary>
    /// The width of the picture to stretch to this size. It doubles in steps, so that growing copies rarely need a new one.
    /// </summary>
    static float StretchedSize(float pixels)
    {
        float width = 16;
        while (width < pixels && width < 256) width *= 2;
        return width;
    }

    /// <summary>Rounds a colour component to eight levels: moving specks don't show the difference, and need few tinted pictures.</summary>
    static float Coarse(float part) => MathF.Round(Math.Clamp(part, 0, 1) * 7) / 7;
}

/// <summary>One of many copies of a sprite: its centre, size, rotation in degrees counter-clockwise, and colour.</summary>
public readonly record struct Stamp(Vector2 Position, Vector2 Size, float Rotation, Color Color);
