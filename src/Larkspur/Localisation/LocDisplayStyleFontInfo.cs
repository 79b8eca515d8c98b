using Engine;

namespace Larkspur.Localisation;

/// <summary>The fonts of one language and display style.</summary>
public sealed class LocDisplayStyleFontInfo
{
    public StandardLocFontInfo standardFontInfo = new();
    public RichTextLocFontInfo richTextFontInfo = new();

    public sealed class FontResourceRef : LocResource<FontAsset, StandardFontEditorOnlyAccessResource>;

    public sealed class MaterialEditorOnlyAccessResource : EditorOnlyResource<TextMaterial>;

    public sealed class MaterialResourceRef : LocResource<TextMaterial, MaterialEditorOnlyAccessResource>;

    public sealed class RichTextFontAssetEditorOnlyAccessResource : EditorOnlyResource<FontAsset>;

    public sealed class RichTextFontResourceRef : LocResource<FontAsset, RichTextFontAssetEditorOnlyAccessResource>;

    /// <summary>For rich-text labels. Ignored while its font has no key.</summary>
    public sealed class RichTextLocFontInfo
    {
        public RichTextFontResourceRef font = new();
        public MaterialResourceRef normalMaterial = new(), strokedMaterial = new(), underlinedMaterial = new();

        /// <summary>1 keeps the label's own size.</summary>
        public float richTextFontSizePercentage = 1;
    }

    public sealed class StandardFontEditorOnlyAccessResource : EditorOnlyResource<FontAsset>;

    /// <summary>For plain labels. Ignored while its font has no key.</summary>
    public sealed class StandardLocFontInfo
    {
        public FontResourceRef font = new();

        /// <summary>1 keeps the label's own size.</summary>
        public float fontSizePercentage = 1;
    }
}

/// <summary>What a label is for; each language gives it a font.</summary>
public enum LocalisationTextDisplayStyleTypes
{
    Default,
    Header1, Header2, Header3, Header4, Header5, Header6, Header7, Header8, Header9, Header10,
    Body,
    Header11, Header12, Header13, Header14, Header15, Header16, Header17, Header18, Header19, Header20,
}
