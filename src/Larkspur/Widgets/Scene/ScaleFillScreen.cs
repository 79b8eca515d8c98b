using System.Numerics;
using Engine;

namespace Larkspur.Widgets;

/// <summary>Makes a picture that was drawn for one screen cover any other.</summary>
public sealed class ScaleFillScreen : Component
{
    /// <summary>Hides the seam that rounding may leave at an edge.</summary>
    const float Margin = 0.01f;

    /// <summary>The size for which the picture was drawn, in pixels, and how many of them make a unit.</summary>
    public Vector2 ReferenceResolution;
    public float ReferencePixelsPerInch;

    protected override void OnEnable()
    {
        if (Camera.Main is not { } camera) return;
        float height = 2 * camera.OrthographicSize, width = height * Screen.Aspect;
        var own = ReferenceResolution / ReferencePixelsPerInch;
        Transform.LocalScale = new(MathF.Max(width / own.X, height / own.Y) + Margin);
    }
}
