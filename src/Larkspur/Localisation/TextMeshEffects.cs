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
    public static uint SetColourAlphaOnly(uint colour, uint colourToTakeAlphaFrom) =>
        colour & 0x00FFFFFF | colourToTakeAlphaFrom & 0xFF000000;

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

/// <summary>Lets each letter tremble and swell on its own.</summary>
public sealed class ShakeTextMeshEffect : ColourTextMeshEffect
{
    // Far enough apart in the noise that neighbours and directions have nothing in common.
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

/// <summary>Only makes its part bold, italic, or appear at a speed of its own.</summary>
public sealed class SimpleTextMeshEffect : TextMeshEffect
{
    public override void ApplyEffect(TextLayout textInfo, int startCharacterIndex, int endCharacterIndex) { }
}

/// <summary>The effects that a label's text may use, and how many characters a second appear at each speed.</summary>
public sealed class TextMeshEffectSet : SettingsAsset
{
    public float SlowFadeInSpeed = 10, NormalFadeInSpeed = 50, FastFadeInSpeed = 90;
    public List<TextMeshEffect> Effects = [];
}

/// <summary>Makes its part larger or smaller, about the text's origin and then about each letter, and recolours it.</summary>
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
