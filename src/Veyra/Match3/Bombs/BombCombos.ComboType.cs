namespace Veyra.Match3;

partial class BombCombos
{
    /// <summary>What two bombs make together, whichever of them was moved.</summary>
    public enum ComboType
    {
        DoubleHoming = 0,
        HomingHorizontal = 1,
        HomingVertical = 2,
        DoubleRocket = 3,
        DoubleLarge = 4,
        LargeHoming = 5,
        LargeRocket = 6,
        RainbowHoming = 7,
        RainbowRocket = 8,
        RainbowLarge = 9,
        DoubleRainbow = 10,
    }
}
