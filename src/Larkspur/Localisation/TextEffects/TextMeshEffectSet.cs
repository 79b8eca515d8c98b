using Engine;

namespace Larkspur.Localisation;

/// <summary>The effects that a label's text may use, and how many characters a second appear at each speed.</summary>
public sealed class TextMeshEffectSet : SettingsAsset
{
    public float SlowFadeInSpeed = 10, NormalFadeInSpeed = 50, FastFadeInSpeed = 90;
    public List<TextMeshEffect> Effects = [];
}
