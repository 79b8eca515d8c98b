namespace Veyra.Events;

/// <summary>As <see cref="UIButtonClickedEvent"/>, with where the player stands.</summary>
public struct UIButtonClickedExtraEvent
{
    public string ScreenName;
    public string ButtonId;

    /// <summary>Room tasks that are open and within reach.</summary>
    public int AvailableDecoTasks;

    public int CurrentMatch3Level;
}
