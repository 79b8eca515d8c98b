namespace Veyra.Events;

/// <summary>The player has pressed a button whose use is counted.</summary>
public struct UIButtonClickedEvent
{
    public string ScreenName;
    public string ButtonId;
}
