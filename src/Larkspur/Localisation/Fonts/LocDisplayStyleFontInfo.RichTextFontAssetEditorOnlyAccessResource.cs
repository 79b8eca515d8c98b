using Engine;

namespace Larkspur.Localisation;

public sealed partial class LocDisplayStyleFontInfo
{
    public sealed class RichTextFontAssetEditorOnlyAccessResource : EditorOnlyResource<FontAsset>;
}
