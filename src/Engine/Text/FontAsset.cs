namespace Engine;

/// <summary>
/// A typeface by the name of its files in the program's folder "fonts": "OpenSans" stands for OpenSans-Regular.ttf,
/// OpenSans-BoldItalic.ttf and so on. What it can't write comes from its fallbacks, then from the game's own typeface, then
/// from the system.
/// </summary>
public sealed class FontAsset : SettingsAsset
{
    public string Family = FontFaces.DefaultFamily;

    public FontAsset[] Fallbacks = [];
}
