using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// What letters are made of, shared by all labels that use it. Widths and offsets are shares of the font size. The fill
/// itself has the label's colour.
/// </summary>
public sealed class TextMaterial : SettingsAsset
{
    /// <summary>A label may name another colour, that of the ground it stands on.</summary>
    public Color StrokeColor = Color.FromSkia(new(0x23, 0x16, 0x5E));

    /// <summary>The whole stroke; its inner half lies under the letters.</summary>
    public float StrokeWidth;

    /// <summary>Multiply the fill at the upper and the lower edge of each line.</summary>
    public Color GradientTop = Color.White, GradientBottom = Color.White;

    /// <summary>Where the shadow falls, y upwards; it is there when its colour can be seen.</summary>
    public Vector2 ShadowOffset = new(0, -0.08f);

    public Color ShadowColor = Color.Clear;

    public bool IsUnderlined;

    internal bool HasGradient => GradientTop != Color.White || GradientBottom != Color.White;
}

/// <summary>Letters that are drawn in one go, because they share a colour and, under a gradient, a line.</summary>
sealed class TextInk(SKTextBlob blob, Color? tagColor, float top, float bottom) : IDisposable
{
    SKShader? shader;
    Color shaderColor;
    TextMaterial? shaderMaterial;

    public SKTextBlob Blob => blob;

    /// <summary>The colour in which its tag wants it; null for the label's own.</summary>
    public Color? TagColor => tagColor;

    /// <summary>The material's gradient over this line, for a fill of one colour. Kept until either changes.</summary>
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
