namespace Veyra.Events;

/// <summary>An outfit has been saved.</summary>
public struct CustomisationSavedEvent
{
    /// <summary>Ids of what was chosen, in the form of the screen that saved it.</summary>
    public string SelectedItems;

    /// <summary>Seconds that the screen was open.</summary>
    public float ScreenTime;
}
