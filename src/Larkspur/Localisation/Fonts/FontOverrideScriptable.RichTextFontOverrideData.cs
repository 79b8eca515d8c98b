using Engine;

namespace Larkspur.Localisation;

public sealed partial class FontOverrideScriptable
{
    public sealed class RichTextFontOverrideData
    {
        public FontAsset? richTextFont;
        public TextMaterial? normalMaterial, strokedMaterial, underlinedMaterial;
        public float richTextFontSizePercentage = 1;
    }
}
