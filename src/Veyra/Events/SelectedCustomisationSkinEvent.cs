namespace Veyra.Events;

/// <summary>The player tries a style on.</summary>
public struct SelectedCustomisationSkinEvent
{
    public string styleCardId;

    /// <summary>Seconds that the styles have been open.</summary>
    public float screenTime;
}
