using System.Numerics;

namespace Engine;

/// <summary>
/// Measures a canvas in units that keep their share of the screen. Switched off, or missing, the canvas is measured in pixels.
/// </summary>
public sealed class CanvasScaler : Component
{
    Vector2 referenceResolution = new(1920, 1080);
    float matchWidthOrHeight = 0.5f;

    /// <summary>The size of the canvas on a screen of this shape.</summary>
    public Vector2 ReferenceResolution
    {
        get => referenceResolution;
        set { referenceResolution = Vector2.Max(value, Vector2.One); Refit(); }
    }

    /// <summary>On screens of other shapes: 0 keeps the width of the canvas, 1 its height, 0.5 weighs both equally.</summary>
    public float MatchWidthOrHeight
    {
        get => matchWidthOrHeight;
        set { matchWidthOrHeight = Math.Clamp(value, 0, 1); Refit(); }
    }

    /// <summary>Pixels for each unit.</summary>
    public float ScaleFor(float width, float height) =>
        MathF.Pow(width / referenceResolution.X, 1 - matchWidthOrHeight) * MathF.Pow(height / referenceResolution.Y, matchWidthOrHeight);

    protected internal override void OnEnable() => Refit();

    protected internal override void OnDisable() => Refit();

    void Refit()
    {
        if (Object is { } holder) holder.GetComponent<Canvas>()?.Fit();
    }
}
