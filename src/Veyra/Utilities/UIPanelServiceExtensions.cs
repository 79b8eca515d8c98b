using Larkspur.UIPanels;

namespace Veyra.Utilities;

/// <summary>Waits for panels to come and go. A cancelled wait ends as if that had happened.</summary>
public static class UIPanelServiceExtensions
{
    public static Task WaitPanelActive(this UIPanelService _panelService, PanelID _panelId,
        CancellationToken _cancellationToken = default) =>
        WaitPanel(_panelService, _panelId, isActive: true, _cancellationToken);

    public static Task WaitPanelDisabled(this UIPanelService _panelService, PanelID _panelId,
        CancellationToken _cancellationToken = default) =>
        WaitPanel(_panelService, _panelId, isActive: false, _cancellationToken);

    static async Task WaitPanel(UIPanelService _panelService, PanelID _panelId, bool isActive, CancellationToken _cancellationToken)
    {
        try { await Wait.Until(() => _panelService.PanelIsActive(_panelId) == isActive, _cancellationToken); }
        catch (OperationCanceledException) { }
    }
}
