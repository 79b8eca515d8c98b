using SkiaSharp;

namespace Engine;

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
