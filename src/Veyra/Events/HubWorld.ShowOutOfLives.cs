namespace Veyra.Events;

public static partial class HubWorld
{
    /// <summary>Asks the home screen to say that no life is left.</summary>
    public struct ShowOutOfLives;
}
