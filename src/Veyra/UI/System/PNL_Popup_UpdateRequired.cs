using Larkspur.UIPanels;

namespace Veyra.UI;

/// <summary>Sends players to the new version, when this one is too old for the server.</summary>
public sealed class PNL_Popup_UpdateRequired : UIPanel_Popup
{
    /// <summary>The game's page in the store from which this release comes.</summary>
    [Authored] string storePage = "";

    [Authored] SceneObject downloadButton = null!;

    public void UI_DownloadUpdateClicked() => Desktop.OpenLink(storePage);

    public void UI_QuitApp() => GameLoop.Quit();

    protected override void OnTurnOn() => downloadButton.SetActive(storePage != "");
}
