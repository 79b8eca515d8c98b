namespace Veyra.Events;

public static partial class HubWorld
{
    /// <summary>The home screen is ready for the player.</summary>
    public struct EnteredHubworld;
}
