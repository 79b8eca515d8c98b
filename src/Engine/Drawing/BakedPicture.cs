using System.Numerics;
using SkiaSharp;

namespace Engine;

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
