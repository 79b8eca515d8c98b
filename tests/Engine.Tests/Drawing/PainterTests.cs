using System.Numerics;
using System.Text;
using SkiaSharp;

namespace Engine.Tests;

public sealed class PainterTests : EngineTest
{
    /// <summary>Red above, blue below; a yellow strip at the left.</summary>
    static readonly Sprite flag = new(new VectorPicture(new MemoryStream(Encoding.UTF8.GetBytes(
        """
        <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 10">
          <path d="M0 0h10v5H0z" fill="#f00"/><path d="M0 5h10v5H0z" fill="#00f"/><path d="M0 0h2v10H0z" fill="#ff0"/>
        </svg>
        """)), "flag"));

    static SKBitmap Paint(Action<Painter> paint)
    {
        var bitmap = new SKBitmap(40, 40);
        using var canvas = new SKCanvas(bitmap);
        // Ten units fill the picture, with the origin in its centre.
        paint(new Painter(canvas, new Matrix3x2(4, 0, 0, -4, 20, 20), isOnGpu: false));
        return bitmap;
    }

    [Theory]
    [InlineData(false, false, "#FFFF00", "#FF0000", "#0000FF")]
    [InlineData(true, false, "#FF0000", "#FFFF00", "#0000FF")]
    [InlineData(false, true, "#FFFF00", "#0000FF", "#FF0000")]
    public void Pictures_are_drawn_upright_and_can_be_flipped(bool flipX, bool flipY, string left, string aboveRight, string belowMiddle)
    {
        var placed = new SceneObject("Placed");
        placed.Transform.LocalPosition = new(0, 2, 0);
        using var seen = Paint(p => { p.Enter(placed.Transform); p.DrawSprite(flag, new(-5, -5, 10, 6), Color.White, flipX, flipY); });
        // The rectangle reaches from y -3 to 3: rows 8 to 32.
        Assert.Equal(0, seen.GetPixel(20, 5).Alpha);
        Assert.Equal(0, seen.GetPixel(20, 35).Alpha);
        Assert.Equal(left, Color.FromSkia(seen.GetPixel(2, 12)).ToString());
        Assert.Equal(aboveRight, Color.FromSkia(seen.GetPixel(37, 12)).ToString());
        Assert.Equal(belowMiddle, Color.FromSkia(seen.GetPixel(20, 28)).ToString());
    }

    /// <summary>
    /// Additive blending happens on the pixels themselves where they are accessible, and in the drawing library elsewhere.
    /// </summary>
    [Theory]
    [InlineData(0, 1, false)]
    [InlineData(30, 1.7f, false)]
    [InlineData(-70, 0.6f, true)]
    public void Additive_blending_looks_the_same_directly_and_through_the_drawing_library(float turn, float scale, bool isMirrored)
    {
        var drawing = Paper.Svg("""<path d="M0 0h8v8H0z" fill="#804020"/><path d="M1 1h4v3H1z" fill="#fff"/>""");
        var light = new Material("", Blend.Add);
        var place = new SceneObject("Place").Transform;
        (place.LocalPosition, place.LocalRotation, place.LocalScale) = (new(3, 1, 0), turn, new(scale));
        SKBitmap Shine(bool knowsPixels)
        {
            var seen = new SKBitmap(new SKImageInfo(100, 100, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
            using var surface = SKSurface.Create(seen.Info, seen.GetPixels(), seen.RowBytes);
            surface.Canvas.Clear(new(50, 100, 180));
            var painter = new Painter(surface.Canvas, new Matrix3x2(10, 0, 0, -10, 50, 50),
                isOnGpu: false) { Surface = knowsPixels ? surface : null };
            painter.Enter(place);
            painter.DrawSprite(drawing, new(-2.5f, -2, 5, 4), new(1, 0.8f, 0.5f, 0.75f), flipX: isMirrored, material: light);
            return seen;
        }
        using SKBitmap direct = Shine(true), throughLibrary = Shine(false);
        int lit = 0, different = 0;
        for (int x = 0; x < 100; x++)
            for (int y = 0; y < 100; y++)
            {
                SKColor one = direct.GetPixel(x, y), other = throughLibrary.GetPixel(x, y);
                if (other.Red > 52) lit++;
                if (Math.Abs(one.Red - other.Red) + Math.Abs(one.Green - other.Green) + Math.Abs(one.Blue - other.Blue) > 8) different++;
            }
        Assert.True(lit > 500, $"Only {lit} pixels are lit.");
        Assert.True(different < lit / 4, $"{different} of {lit} pixels differ.");       // antialiasing differs
    }
}
