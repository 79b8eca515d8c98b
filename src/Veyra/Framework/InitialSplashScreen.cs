using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Utilities;

namespace Veyra.Framework;

/// <summary>
/// Shows the first scene's loading screen until the panel service shows its own. The spinner turns above both, then disappears by
/// itself: the start doesn't wait for it.
/// </summary>
public sealed class InitialSplashScreen : Component
{
    const float DegreesPerSecond = 100;

    static readonly int isEnabled = Animator.Hash("Enabled"), splashOff = Animator.Hash("SplashOff");

    [Authored] SceneObject loadingScreen = null!;
    [Authored] Transform loadingSpinner = null!;
    [Authored] Animator animator = null!;

    protected override void Update() => loadingSpinner.LocalAngles -= new Vector3(0, 0, DegreesPerSecond * Clock.DeltaTime);

    /// <summary>Late, so that the two loading screens are never drawn in the same frame.</summary>
    protected override void LateUpdate()
    {
        if (loadingScreen.IsDestroyed || Service.TryGet<UIPanelService>() is not { ActivePanels.Count: > 0 }) return;
        Destroy(loadingScreen);
        Leave().Forget();
    }

    async Task Leave()
    {
        animator.SetBool(isEnabled, false);
        await animator.WaitAnimationCompleteAsync(splashOff);
        Destroy(Object);
    }
}
