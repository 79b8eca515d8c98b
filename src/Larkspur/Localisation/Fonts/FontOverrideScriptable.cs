using Engine;

namespace Larkspur.Localisation;

/// <summary>Fonts that tools put in the place of others. The game doesn't read it.</summary>
public sealed partial class FontOverrideScriptable : SettingsAsset
{
    public StandardFontOverrideData[] standardFonts = [new()];
    public RichTextFontOverrideData[] richTextFonts = [new()];
}
