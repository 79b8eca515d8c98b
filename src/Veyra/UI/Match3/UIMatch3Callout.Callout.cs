using Larkspur.Localisation;

namespace Veyra.UI;

partial class UIMatch3Callout
{
    /// <summary>A word of praise, and the size of the combo that earns it.</summary>
    public sealed class Callout
    {
        public int ComboRequired;
        public LocID? LocId;
        public IntensityLevel Intensity = IntensityLevel.Intenisty_1;
    }
}
