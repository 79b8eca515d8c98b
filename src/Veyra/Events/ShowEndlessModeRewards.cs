namespace Veyra.Events;

/// <summary>Asks for the popup that shows the prizes of the endless competition.</summary>
public struct ShowEndlessModeRewards
{
    /// <summary>The catalogue id of the prizes.</summary>
    public string bundleCode;
}
