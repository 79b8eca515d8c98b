namespace Veyra.Events;

public static partial class HubWorld
{
    /// <summary>Asks for the room of the home screen.</summary>
    public struct ShowHubEnvironment;
}
