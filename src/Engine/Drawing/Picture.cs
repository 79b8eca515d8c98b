using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Something drawn once and shown often: a vector drawing, a photo, what a camera saw. Sprites show it, whole or in parts.
/// Whoever made or loaded it destroys it, and with it goes all that was drawn from it.
/// </summary>
public abstract class Picture : EngineObject
{
    RasterSet? rasters;

    /// <summary>Width and height in its own pixels.</summary>
    public abstract Vector2 Size { get; }

    /// <summary>Whether it can be drawn again at another size without losing sharpness.</summary>
    public virtual bool IsVector => false;

    internal RasterSet Rasters => rasters ??= new(this);

    /// <summary>The whole picture in this many pixels. May be called on any thread.</summary>
    internal abstract SKImage Render(int width, int height);

    /// <summary>True where <see cref="Render"/> gave out the picture's own pixels, which the receiver must leave alone.</summary>
    internal virtual bool Keeps(SKImage rendered) => false;

    private protected override void DestroyNow()
    {
        IsDestroyed = true;
        if (rasters != null) Engine.Rasters.Forget(rasters);
    }
}
