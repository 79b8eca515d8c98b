using Larkspur.GameFramework;
using Larkspur.UIPanels;

namespace Veyra.Framework;

/// <summary>Holds the loading screen of the first scene, and goes as soon as the panel service shows its own.</summary>
public sealed class InitialSplashScreen : Component
{
    /// <summary>Late, so that the two are never drawn in one frame.</summary>
    protected override void LateUpdate()
    {
        if (Service.TryGet<UIPanelService>() is { ActivePanels.Count: > 0 }) Destroy(Object);
    }
}
