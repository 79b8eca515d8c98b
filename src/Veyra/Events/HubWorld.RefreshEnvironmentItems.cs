namespace Veyra.Events;

public static partial class HubWorld
{
    /// <summary>Rooms show again what is really equipped.</summary>
    public struct RefreshEnvironmentItems;
}
