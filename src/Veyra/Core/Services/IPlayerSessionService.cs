using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>Tracks how long the player has been playing, and when the window loses focus.</summary>
public interface IPlayerSessionService : IService
{
    event Action? AppLostFocus;

    TimeSpan CurrentSessionTime { get; }
}
