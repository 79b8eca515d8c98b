using Engine;

namespace Larkspur.Localisation;

public sealed partial class FontOverrideScriptable
{
    public sealed class StandardFontOverrideData
    {
        public FontAsset? font;
        public float fontSizePercentage = 1;
    }
}
