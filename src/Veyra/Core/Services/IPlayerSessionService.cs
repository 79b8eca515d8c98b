using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>Knows how long the player has been here, and when the window loses the player's attention.</summary>
public interface IPlayerSessionService : IService
{
    event Action? AppLostFocus;

    TimeSpan CurrentSessionTime { get; }
}
