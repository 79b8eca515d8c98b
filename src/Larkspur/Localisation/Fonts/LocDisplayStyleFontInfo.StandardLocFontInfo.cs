namespace Larkspur.Localisation;

public sealed partial class LocDisplayStyleFontInfo
{
    /// <summary>For plain labels. It counts as absent while its font has no key.</summary>
    public sealed class StandardLocFontInfo
    {
        public FontResourceRef font = new();

        /// <summary>1 keeps the label's own size.</summary>
        public float fontSizePercentage = 1;
    }
}
