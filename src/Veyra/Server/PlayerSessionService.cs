using Larkspur.GameFramework;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>Tells when the window loses the player's attention, and how long the player has been here since.</summary>
public sealed class PlayerSessionService : Component, IServiceStandard, IPlayerSessionService
{
    DateTime openedAppTime;

    public event Action? AppLostFocus;

    public TimeSpan CurrentSessionTime => Clock.LocalNow - openedAppTime;

    public void InitEssentials() => openedAppTime = Clock.LocalNow;

    public void InitFinal() { }

    protected override void OnApplicationFocus(bool hasFocus)
    {
        if (hasFocus) openedAppTime = Clock.LocalNow;
        else AppLostFocus?.Invoke();
    }
}
