using Engine;

namespace Larkspur.Localisation;

/// <summary>Only makes its part bold, italic, or appear at a speed of its own.</summary>
public sealed class SimpleTextMeshEffect : TextMeshEffect
{
    public override void ApplyEffect(TextLayout textInfo, int startCharacterIndex, int endCharacterIndex) { }
}
