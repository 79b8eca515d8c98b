namespace Veyra.Events;

/// <summary>The player has left a task's scene before its end.</summary>
public struct TaskQuitEvent
{
    public string TaskId;

    /// <summary>Its place in the chapter.</summary>
    public int TaskIndex;

    /// <summary>Seconds that its scene was open.</summary>
    public float ScreenTime;
}
