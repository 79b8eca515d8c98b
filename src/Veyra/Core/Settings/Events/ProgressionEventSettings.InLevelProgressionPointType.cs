namespace Veyra.Core;

public sealed partial class ProgressionEventSettings
{
    /// <summary>The pieces that carry an event's points in a level.</summary>
    public enum InLevelProgressionPointType
    {
        Red = 0,
        Pink = 1,
        Purple = 2,
        Green = 3,
        Blue = 4,
        Orange = 5,
        Yellow = 6,
        Gavel = 7,
        Cap = 8,
        Lipstick = 9,
        Rainbow = 10,
    }
}
