using Larkspur.Events;
using Larkspur.UIPanels;
using Veyra.Events;

namespace Veyra.StoryScenes;

/// <summary>The panel on which scenes are played. The controller is on its object, the screen handlers are below it.</summary>
public abstract class PNL_Narrative : UIPanel
{
    NarrativeScreenHandlerBase[] narrativeScreenHandlers = [];

    public virtual NarrativeController.ExitAnytimeSettings DefaultExitAnytimeSettings => new() { isAllowedToExitAtAnytime = true };

    public T? GetScreenHandler<T>() where T : NarrativeScreenHandlerBase => narrativeScreenHandlers.OfType<T>().FirstOrDefault();

    protected override void OnInit()
    {
        EventManager.Listen<NarrativeEvents.ShowNarrative>(OnShowNarrative, this);
        narrativeScreenHandlers = [.. Object.GetComponentsInChildren<NarrativeScreenHandlerBase>(includeInactive: true)];
        InitialiseNarrative();
    }

    /// <summary>Gives the controller its databases.</summary>
    protected abstract void InitialiseNarrative();

    void OnShowNarrative(object sender, NarrativeEvents.ShowNarrative request)
    {
        if (request.dialogueScene is not { } scene || Object.GetComponent<NarrativeController>() is not { } controller) return;
        controller.SetDialogueScene(scene, request.narrativeDialogueSceneOwner, DefaultExitAnytimeSettings, request.nodeIdsToStartFrom);
    }
}
