using Larkspur.UIPanels;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>Says that something failed, and offers a retry. The player may also be allowed to cancel.</summary>
public sealed class PNL_ErrorRetry : UIPanel_Popup, IErrorRetryPopup
{
    [Authored] SceneObject?[] cancelButtons = [];

    public IErrorRetryPopup ToggleCancelAvailable(bool cancelAvailable)
    {
        foreach (var button in cancelButtons) button.OrNull()?.SetActive(cancelAvailable);
        return this;
    }

    // Whatever waits for the player's answer may wait as long as that takes.
    protected override void OnTurnOn() => MainThreadLock.PauseErrorLogging = true;

    protected override void OnTurnOff() => MainThreadLock.PauseErrorLogging = false;
}
