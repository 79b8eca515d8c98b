namespace Veyra.UI;

/// <summary>Turns its object evenly, for as long as it is seen.</summary>
public sealed class Turning : Component
{
    /// <summary>Counter-clockwise.</summary>
    [Authored] float degreesPerSecond;

    protected override void Update() => Transform.LocalRotation += degreesPerSecond * Clock.DeltaTime;
}
