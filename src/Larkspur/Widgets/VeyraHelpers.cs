using Larkspur.GameFramework;
using Larkspur.UIPanels;

namespace Larkspur.Widgets;

public static class VeyraHelpers
{
    static readonly PanelID quitQuestion = "Popup/CheckQuitApp";

    /// <summary>Asks whether the player wants to leave the game, at once and in place of all popups that wait.</summary>
    public static void AskUserIfWantCloseApp() => Service.Get<UIPanelService>().GetPopup(quitQuestion).ShowPopup(_clearQueue: true);
}
