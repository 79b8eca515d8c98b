using Larkspur.GameFramework;
using Larkspur.UIPanels;

namespace Larkspur.Widgets;

public static class VeyraHelpers
{
    static readonly PanelID quitQuestion = "Popup/CheckQuitApp";

    /// <summary>Immediately asks whether the player wants to leave the game, and cancels all queued popups.</summary>
    public static void AskUserIfWantCloseApp() => Service.Get<UIPanelService>().GetPopup(quitQuestion).ShowPopup(_clearQueue: true);
}
