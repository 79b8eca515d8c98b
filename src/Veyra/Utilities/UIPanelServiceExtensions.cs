using Larkspur.UIPanels;

namespace Veyra.Utilities;

/// <summary>Waits for panels to appear or disappear. A cancelled wait ends as if that had happened.</summary>
public static class UIPanelServiceExtensions
{
    public static Task WaitPanelActive(this UIPanelService panelService, PanelID panelId,
        CancellationToken cancellationToken = default) =>
        WaitPanel(panelService, panelId, isActive: true, cancellationToken);

    public static Task WaitPanelDisabled(this UIPanelService panelService, PanelID panelId,
        CancellationToken cancellationToken = default) =>
        WaitPanel(panelService, panelId, isActive: false, cancellationToken);

    static async Task WaitPanel(UIPanelService panelService, PanelID panelId, bool isActive, CancellationToken cancellationToken)
    {
        try { await Wait.Until(() => panelService.PanelIsActive(panelId) == isActive, cancellationToken); }
        catch (OperationCanceledException) { }
    }
}
