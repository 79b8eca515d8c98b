using Larkspur.UIPanels;

namespace Veyra.UI;

/// <summary>Asks before the game ends. The back key says no.</summary>
public sealed class PNL_Popup_CheckQuitApp : UIPanel_Popup
{
    public void UI_QuitApp() => GameLoop.Quit();
}
