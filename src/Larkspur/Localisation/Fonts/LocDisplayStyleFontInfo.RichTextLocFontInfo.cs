namespace Larkspur.Localisation;

public sealed partial class LocDisplayStyleFontInfo
{
    /// <summary>For rich-text labels. It counts as absent while its font has no key.</summary>
    public sealed class RichTextLocFontInfo
    {
        public RichTextFontResourceRef font = new();
        public MaterialResourceRef normalMaterial = new(), strokedMaterial = new(), underlinedMaterial = new();

        /// <summary>1 keeps the label's own size.</summary>
        public float richTextFontSizePercentage = 1;
    }
}
