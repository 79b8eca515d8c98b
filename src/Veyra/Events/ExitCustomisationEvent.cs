namespace Veyra.Events;

/// <summary>The wardrobe has been closed.</summary>
public struct ExitCustomisationEvent
{
    /// <summary>Seconds that it was open.</summary>
    public float ScreenTime;
}
