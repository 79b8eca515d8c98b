using Engine;
using Larkspur.UIPanels;

namespace Veyra.UI;

public sealed class PNL_ErrorRetry : UIPanel_Popup, IErrorRetryPopup
{
    [Authored] SceneObject?[] cancelButtons = [];

    public IErrorRetryPopup ToggleCancelAvailable(bool _cancelAvailable)
    {
        foreach (var button in cancelButtons) button.OrNull()?.SetActive(_cancelAvailable);
        return this;
    }
}
