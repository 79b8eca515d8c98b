using System.Numerics;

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
