using Engine;

namespace Larkspur.Localisation;

public sealed partial class LocDisplayStyleFontInfo
{
    public sealed class StandardFontEditorOnlyAccessResource : EditorOnlyResource<FontAsset>;
}
