using System.Numerics;
using Engine;

namespace Larkspur.Localisation;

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
            var offset = new Vector3(Swing(time * shakeFrequency, track), Swing(time * shakeFrequency, track + DirectionDistance), 0) * shakeAmplitude;
            float scale = baseScale + scaleShakeAmplitude * Swing(time * scaleShakeFrequency, track);
            Place(vertices, letter, 1, scale, offset);
        }
    }

    /// <summary>Noise from −1 to 1.</summary>
    static float Swing(float time, float track) => 2 * Noise.Perlin(time, track) - 1;
}
