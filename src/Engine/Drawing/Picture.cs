using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Something drawn once and shown often: a vector drawing, a photo, what a camera saw. Sprites show it, whole or in parts.
/// </summary>
public abstract class Picture : EngineObject
{
    /// <summary>Width and height in its own pixels.</summary>
    public abstract Vector2 Size { get; }

    /// <summary>Whether it can be drawn again at another size without losing sharpness.</summary>
    public virtual bool IsVector => false;

    /// <summary>The whole picture in about this many pixels. May be called on any thread.</summary>
    internal abstract SKImage Render(int width, int height);
}
