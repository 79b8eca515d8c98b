using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;

namespace Veyra.Utilities;

public static class VeyraHelpers
{
    public static void AskUserIfWantCloseApp() => Service.Get<UIPanelService>().GetPopup(UIPopupIds.PopupCheckQuitApp).ShowPopup(_clearQueue: true);
}
