namespace Veyra.Match3;

/// <summary>How a collected piece flies to its goal's icon.</summary>
public sealed class GoalFlyoutAnimationSettings
{
    /// <summary>In seconds.</summary>
    public float MinFlyoutTime = 0.8f;
    public float MaxFlyoutTime = 1;

    /// <summary>How far it first pops up.</summary>
    public float MaxPopUpDistance = 1;
    public float MinPopUpDistance = 0.5f;

    /// <summary>How far the way bends to the side.</summary>
    public float MaxArcLength = 1;

    /// <summary>In degrees, over the whole flight.</summary>
    public float MaxRotation = 90;

    /// <summary>Seconds in which it shrinks at the end.</summary>
    public float ScaleDownTime = 0.1f;
    public float MinScale = 0.5f;

    public float MoveToIconEaseInPower = 5;
}
