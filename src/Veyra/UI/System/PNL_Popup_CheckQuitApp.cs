using Larkspur.UIPanels;

namespace Veyra.UI;

/// <summary>Asks before the player quits the game. The back key means no.</summary>
public sealed class PNL_Popup_CheckQuitApp : UIPanel_Popup
{
    public void UI_QuitApp() => GameLoop.Quit();
}
