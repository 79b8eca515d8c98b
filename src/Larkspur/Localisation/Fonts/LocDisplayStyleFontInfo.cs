namespace Larkspur.Localisation;

/// <summary>The fonts of one language and display style.</summary>
public sealed partial class LocDisplayStyleFontInfo
{
    public StandardLocFontInfo standardFontInfo = new();
    public RichTextLocFontInfo richTextFontInfo = new();
}
