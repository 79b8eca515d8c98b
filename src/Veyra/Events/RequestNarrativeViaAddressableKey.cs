namespace Veyra.Events;

/// <summary>Asks for a story scene by its address.</summary>
public struct RequestNarrativeViaAddressableKey
{
    public string narrativeAddress;

    /// <summary>Called once, when the scene is over or can't be played.</summary>
    public Action onNarrativeCompleted;
}
