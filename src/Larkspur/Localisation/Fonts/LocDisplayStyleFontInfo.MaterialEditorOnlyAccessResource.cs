using Engine;

namespace Larkspur.Localisation;

public sealed partial class LocDisplayStyleFontInfo
{
    public sealed class MaterialEditorOnlyAccessResource : EditorOnlyResource<TextMaterial>;
}
