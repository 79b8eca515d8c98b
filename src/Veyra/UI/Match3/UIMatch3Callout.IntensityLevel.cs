namespace Veyra.UI;

partial class UIMatch3Callout
{
    public enum IntensityLevel { Intenisty_1 = 1, Intenisty_2 = 2, Intenisty_3 = 3, Intenisty_4 = 4, Intenisty_5 = 5 }
}
