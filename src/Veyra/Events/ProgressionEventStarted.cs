namespace Veyra.Events;

/// <summary>A live event has started for the player.</summary>
public struct ProgressionEventStarted
{
    public string eventID;
}
