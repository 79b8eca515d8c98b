using System.Numerics;
using Engine;

namespace Larkspur.Localisation;

/// <summary>
/// Changes how part of a text is drawn. Labels apply it to everything between <c>{code}</c> and <c>{/code}</c>: in each frame,
/// after the text is laid out, it can change the corners and colours of the characters.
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

    /// <summary>The text that replaces a standalone code; if empty, the code stays.</summary>
    public virtual string ReplacementString() => "";

    /// <summary>The text that replaces <c>{code:parameter}</c>.</summary>
    public virtual string ReplacementString(string parameter) => "";

    /// <summary>A 32-bit colour (red lowest, alpha highest) with another opacity.</summary>
    public static uint SetColourAlphaOnly(uint colour, byte alpha) => colour & 0x00FFFFFF | (uint)alpha << 24;

    /// <inheritdoc cref="SetColourAlphaOnly(uint, byte)"/>
    public static uint SetColourAlphaOnly(uint colour, uint colourToTakeAlphaFrom) =>
        colour & 0x00FFFFFF | colourToTakeAlphaFrom & 0xFF000000;

    /// <summary>Recolours the visible characters but keeps their opacity, which is used to reveal the text letter by letter.</summary>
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
    /// Sets a letter's corners to their position in the layout, moved and scaled, so that changes don't add up from frame to frame.
    /// </summary>
    /// <param name="spread">Scales the whole letter about the text's origin.</param>
    /// <param name="scale">Scales the letter about its centre.</param>
    protected static void Place(Vector3[] vertices, in TextCharacter letter, float spread, float scale, Vector3 offset = default)
    {
        ReadOnlySpan<Vector3> corners =
            [letter.BottomLeft * spread, letter.TopLeft * spread, letter.TopRight * spread, letter.BottomRight * spread];
        var centre = (corners[0] + corners[1] + corners[2] + corners[3]) / 4;
        for (int k = 0; k < 4; k++) vertices[letter.FirstVertex + k] = offset + ScaleRelativePivot(corners[k], centre, new(scale));
    }
}

public class ColourTextMeshEffect : TextMeshEffect
{
    [Authored] Color colour = Color.White;

    public override void ApplyEffect(TextLayout textInfo, int startCharacterIndex, int endCharacterIndex) =>
        Recolour(textInfo, startCharacterIndex, endCharacterIndex, colour);
}

/// <summary>Makes each letter shake and change size on its own.</summary>
public sealed class ShakeTextMeshEffect : ColourTextMeshEffect
{
    // Far enough apart in the noise that neighbouring letters, and the two directions, are unrelated.
    const float LetterDistance = 100, DirectionDistance = 2000;

    [Authored] float shakeFrequency, shakeAmplitude, baseScale = 1, scaleShakeFrequency, scaleShakeAmplitude;

    public override void ApplyEffect(TextLayout textInfo, int startCharacterIndex, int endCharacterIndex)
    {
        base.ApplyEffect(textInfo, startCharacterIndex, endCharacterIndex);
        float time = (float)Clock.Time;
        var vertices = textInfo.Vertices;
        int end = Math.Min(endCharacterIndex, textInfo.CharacterCount);
        for (int i = Math.Max(startCharacterIndex, 0); i < end; i++)
        {
            ref readonly var letter = ref textInfo.Characters[i];
            if (!letter.IsVisible) continue;
            float track = LetterDistance * i;
            float phase = time * shakeFrequency;
            var offset = new Vector3(Swing(phase, track), Swing(phase, track + DirectionDistance), 0) * shakeAmplitude;
            float scale = baseScale + scaleShakeAmplitude * Swing(time * scaleShakeFrequency, track);
            Place(vertices, letter, 1, scale, offset);
        }
    }

    /// <summary>Noise from −1 to 1.</summary>
    static float Swing(float time, float track) => 2 * Noise.Perlin(time, track) - 1;
}

/// <summary>Only makes text bold or italic, or reveals it at a different speed.</summary>
public sealed class SimpleTextMeshEffect : TextMeshEffect
{
    public override void ApplyEffect(TextLayout textInfo, int startCharacterIndex, int endCharacterIndex) { }
}

/// <summary>The effects available to a label's text, and how many characters a second appear at each speed.</summary>
public sealed class TextMeshEffectSet : SettingsAsset
{
    public float SlowFadeInSpeed = 10, NormalFadeInSpeed = 50, FastFadeInSpeed = 90;
    public List<TextMeshEffect> Effects = [];
}

/// <summary>Recolours text and scales it, first about the text's origin and then about each letter's centre.</summary>
public sealed class TextSizeMeshEffect : TextMeshEffect
{
    [Authored] float textScale = 1;
    [Authored] Color textColour = new(58 / 255f, 63 / 255f, 87 / 255f);

    public override void ApplyEffect(TextLayout textInfo, int startCharacterIndex, int endCharacterIndex)
    {
        var vertices = textInfo.Vertices;
        int end = Math.Min(endCharacterIndex, textInfo.CharacterCount);
        for (int i = Math.Max(startCharacterIndex, 0); i < end; i++)
        {
            ref readonly var letter = ref textInfo.Characters[i];
            if (letter.IsVisible) Place(vertices, letter, textScale, textScale);
        }
        Recolour(textInfo, startCharacterIndex, endCharacterIndex, textColour);
    }
}
