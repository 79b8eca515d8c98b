using Engine;
using Larkspur.UIPanels;

namespace Veyra.UI;

/// <summary>Sends players to the new version, when this one is too old for the server.</summary>
public sealed class PNL_Popup_UpdateRequired : UIPanel_Popup
{
    /// <summary>The game's page in the store from which this release comes.</summary>
    [Authored] string storePage = "";

    public void UI_DownloadUpdateClicked() => Desktop.OpenLink(storePage);
}
