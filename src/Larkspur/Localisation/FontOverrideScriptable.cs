using Engine;

namespace Larkspur.Localisation;

/// <summary>Fonts with which tools replace others. The game doesn't read it.</summary>
public sealed class FontOverrideScriptable : SettingsAsset
{
    public StandardFontOverrideData[] standardFonts = [new()];
    public RichTextFontOverrideData[] richTextFonts = [new()];

    public sealed class RichTextFontOverrideData
    {
        public FontAsset? richTextFont;
        public TextMaterial? normalMaterial, strokedMaterial, underlinedMaterial;
        public float richTextFontSizePercentage = 1;
    }

    public sealed class StandardFontOverrideData
    {
        public FontAsset? font;
        public float fontSizePercentage = 1;
    }
}
