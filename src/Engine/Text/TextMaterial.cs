using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// The look of letters, shared by all labels that use it. Widths and offsets are fractions of the font size. The fill
/// itself has the label's colour.
/// </summary>
public sealed class TextMaterial : SettingsAsset
{
    /// <summary>A label can use another colour, to match its background.</summary>
    public Color StrokeColor = Color.FromSkia(new(0x23, 0x16, 0x5E));

    /// <summary>The full width of the stroke, whose inner half is hidden under the letters.</summary>
    public float StrokeWidth;

    /// <summary>Multiply the fill at the upper and the lower edge of each line.</summary>
    public Color GradientTop = Color.White, GradientBottom = Color.White;

    /// <summary>The shadow's offset, with y pointing up. There is a shadow if its colour is visible.</summary>
    public Vector2 ShadowOffset = new(0, -0.08f);

    public Color ShadowColor = Color.Clear;

    public bool IsUnderlined;

    internal bool HasGradient => GradientTop != Color.White || GradientBottom != Color.White;
}

/// <summary>Letters drawn in one call, because they share a colour and, with a gradient, a line.</summary>
sealed class TextInk(SKTextBlob blob, Color? tagColor, float top, float bottom) : IDisposable
{
    SKShader? shader;
    Color shaderColor;
    TextMaterial? shaderMaterial;

    public SKTextBlob Blob => blob;

    /// <summary>The colour that its tag gives it; null for the label's own.</summary>
    public Color? TagColor => tagColor;

    /// <summary>The material's gradient over this line, for a fill of one colour. Cached until either changes.</summary>
    public SKShader Gradient(TextMaterial material, Color color)
    {
        color.a = 1;
        if (shader != null && shaderColor == color && ReferenceEquals(shaderMaterial, material)) return shader;
        shader?.Dispose();
        (shaderColor, shaderMaterial) = (color, material);
        return shader = SKShader.CreateLinearGradient(new(0, -top), new(0, -bottom),
            [(material.GradientTop * color).ToSkia(), (material.GradientBottom * color).ToSkia()], null, SKShaderTileMode.Clamp);
    }

    public void Dispose()
    {
        shader?.Dispose();
        blob.Dispose();
    }
}
