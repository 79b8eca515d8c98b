using System.Numerics;
using Engine;

namespace Larkspur.Localisation;

/// <summary>
/// Changes how a marked part of a text is drawn. Labels find it between <c>{code}</c> and <c>{/code}</c>, and let it rewrite
/// its characters' corners and colours in each frame, after the text was laid out.
/// </summary>
public abstract class TextMeshEffect : SettingsAsset
{
    [Authored] string code = "";
    [Authored] bool bold, italic;
    [Authored] bool overrideFadeInSpeed;
    [Authored] UILocLabelBase.FadeInSpeeds fadeInSpeed = UILocLabelBase.FadeInSpeeds.Normal;

    public string Code => code;
    public bool Bold => bold;
    public bool Italic => italic;
    public bool OverrideFadeInSpeed => overrideFadeInSpeed;
    public UILocLabelBase.FadeInSpeeds FadeInSpeeed => fadeInSpeed;

    /// <param name="endCharacterIndex">The first character after the marked part.</param>
    public abstract void ApplyEffect(TextLayout textInfo, int startCharacterIndex, int endCharacterIndex);

    /// <summary>The text in place of a lone tag; empty leaves the tag.</summary>
    public virtual string ReplacementString() => "";

    /// <summary>The text in place of <c>{code:parameter}</c>.</summary>
    public virtual string ReplacementString(string parameter) => "";

    /// <summary>A 32-bit colour (red lowest, alpha highest) with another opacity.</summary>
    public static uint SetColourAlphaOnly(uint colour, byte alpha) => colour & 0x00FFFFFF | (uint)alpha << 24;

    /// <inheritdoc cref="SetColourAlphaOnly(uint, byte)"/>
    public static uint SetColourAlphaOnly(uint colour, uint colourToTakeAlphaFrom) => colour & 0x00FFFFFF | colourToTakeAlphaFrom & 0xFF000000;

    /// <summary>Gives the visible characters a colour and leaves their opacity, by which a text appears letter by letter.</summary>
    protected static void Recolour(TextLayout textInfo, int start, int end, Color colour)
    {
        var parts = colour.ToSkia();
        uint packed = parts.Red | (uint)parts.Green << 8 | (uint)parts.Blue << 16;
        var colours = textInfo.VertexColors;
        end = Math.Min(end, textInfo.CharacterCount);
        for (int i = Math.Max(start, 0); i < end; i++)
        {
            ref readonly var character = ref textInfo.Characters[i];
            if (!character.IsVisible) continue;
            for (int k = character.FirstVertex; k < character.FirstVertex + 4; k++) colours[k] = SetColourAlphaOnly(packed, colours[k]);
        }
    }

    public static Vector3 ScaleRelativePivot(Vector3 point, Vector3 pivot, Vector3 scale) => pivot + (point - pivot) * scale;

    /// <summary>
    /// Puts a letter's corners to where it was laid out, moved and scaled, so that nothing adds up from frame to frame.
    /// </summary>
    /// <param name="spread">Multiplies the place of the whole letter, about the text's origin.</param>
    /// <param name="scale">Multiplies its size about its centre.</param>
    protected static void Place(Vector3[] vertices, in TextCharacter letter, float spread, float scale, Vector3 offset = default)
    {
        ReadOnlySpan<Vector3> corners = [letter.BottomLeft * spread, letter.TopLeft * spread, letter.TopRight * spread, letter.BottomRight * spread];
        var centre = (corners[0] + corners[1] + corners[2] + corners[3]) / 4;
        for (int k = 0; k < 4; k++) vertices[letter.FirstVertex + k] = offset + ScaleRelativePivot(corners[k], centre, new(scale));
    }
}
