using Engine;

namespace Larkspur.Widgets;

public abstract partial class ColorVariant
{
    public struct Variant
    {
        public int colorIndex;
        public Color myColor;
    }
}
