using Engine;

namespace Larkspur.Localisation;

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
