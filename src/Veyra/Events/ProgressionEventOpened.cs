namespace Veyra.Events;

/// <summary>A live event's popup has been opened.</summary>
public struct ProgressionEventOpened
{
    /// <summary>"NONE" when there is no event of that kind.</summary>
    public string eventID;

    public string screenName;

    /// <summary>Why it was opened: "EventWidgetPressed", "EventAutoOpen" …</summary>
    public string openContext;
}
