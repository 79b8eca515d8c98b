using Engine;

namespace Larkspur.UIPanels;

// Popups wait for each other here.
public partial class UIPanelService
{
    readonly Queue<PanelID> popupQueue = [];
    bool popupIsActive;

    /// <summary>Queues a popup and, unless that happens already, shows one after another until none waits.</summary>
    /// <param name="_clearQueue">Cancels all that wait, and shows this one over the popup that is open.</param>
    internal async Task ShowPopup(PanelID _popupId, bool _clearQueue)
    {
        if (_clearQueue)
        {
            popupQueue.Clear();
            foreach (var panel in Snapshot()) panel.ClearPopupQueue(_clearLastEntry: panel.PanelId != _popupId);
        }
        popupQueue.Enqueue(_popupId);
        if (popupIsActive && !_clearQueue) return;
        popupIsActive = true;
        while (popupQueue.TryDequeue(out var next))
        {
            // Whatever goes wrong with one popup, those after it are shown.
            try { await Present(next); }
            catch (OperationCanceledException) { }
            catch (Exception error) { EngineLog.Exception(error, this); }
        }
        popupIsActive = false;
    }

    /// <summary>Shows a popup with its oldest request, and ends when that is answered.</summary>
    async Task Present(PanelID _popupId)
    {
        // Whatever fails on the way, the request is taken off the panel: whoever asked gets an answer.
        try { Show(_popupId, false); }
        catch (Exception error) { EngineLog.Exception(error, this); }
        var popup = GetPanel(_popupId);
        popup.Transform.SetAsLastSibling();         // over any that is still open
        try { popup.ApplyQueuedPopupSettings(); }
        catch (Exception error) { EngineLog.Exception(error, popup); }      // it is open, and closed as any other
        await popup.WaitPopupAsync();
    }

    /// <summary>Strikes out every turn of a popup that still waits.</summary>
    public virtual void RemovePanelFromPopupQueue(PanelID _panelId)
    {
        for (int left = popupQueue.Count; left > 0; left--)
            if (popupQueue.Dequeue() is var id && id != _panelId) popupQueue.Enqueue(id);
    }
}
