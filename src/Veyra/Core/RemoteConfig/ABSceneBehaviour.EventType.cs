namespace Veyra.Core;

public sealed partial class ABSceneBehaviour
{
    /// <summary>When the choice is made.</summary>
    public enum EventType { WhenWoken = 0, WhenStarted = 1, WhenEnabled = 2 }
}
