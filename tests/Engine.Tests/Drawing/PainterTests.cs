using System.Numerics;
using System.Text;
using SkiaSharp;

namespace Engine.Tests;

public sealed class PainterTests : EngineTest
{
    /// <summary>Red above, blue below; a yellow strip at the left.</summary>
    static readonly Sprite flag = new(new VectorPicture(new MemoryStream(Encoding.UTF8.GetBytes(
        """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 10"><path d="M0 0h10v5H0z" fill="#f00"/><path d="M0 5h10v5H0z" fill="#00f"/><path d="M0 0h2v10H0z" fill="#ff0"/></svg>""")), "flag"));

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
    public void Pictures_stand_upright_where_y_points_up(bool flipX, bool flipY, string left, string aboveRight, string belowMiddle)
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
}
