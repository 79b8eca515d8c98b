using Engine;

namespace Larkspur.Localisation;

public class ColourTextMeshEffect : TextMeshEffect
{
    [Authored] Color colour = Color.White;

    public override void ApplyEffect(TextLayout textInfo, int startCharacterIndex, int endCharacterIndex) =>
        Recolour(textInfo, startCharacterIndex, endCharacterIndex, colour);
}
