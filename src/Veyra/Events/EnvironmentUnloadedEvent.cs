namespace Veyra.Events;

/// <summary>A room has been dropped from memory.</summary>
public struct EnvironmentUnloadedEvent
{
    public string EnvironmentId;
}
