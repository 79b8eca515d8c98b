using Engine;
using Larkspur.GameFramework;
using Larkspur.UIPanels;

namespace Veyra.Framework;

/// <summary>Holds the loading screen of the first scene, and goes as soon as the panel service shows its own.</summary>
public sealed class StartUpScreen : Component
{
    protected override void Update()
    {
        if (Service.TryGet<UIPanelService>() is { ActivePanels.Count: > 0 }) Destroy(Object);
    }
}
