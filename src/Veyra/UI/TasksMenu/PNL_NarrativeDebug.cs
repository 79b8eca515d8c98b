using Larkspur.Localisation;
using Larkspur.UIPanels;
using Larkspur.Utilities;
using Veyra.StoryScenes;

namespace Veyra.UI;

/// <summary>For writers: shows every character's trust and all flags of the story, and lets them be changed.</summary>
public sealed class PNL_NarrativeDebug : UIPanel
{
    [Authored] SceneObject rows = null!;
    [Authored] RelationshipDebugToggle trustRow = null!;
    [Authored] NarrativeEventDebugToggle flagRow = null!;

    protected override void OnTurnOn()
    {
        var story = NarrativeController.Instance;
        foreach (var actor in story.ActorDatabase.GetAllCharacters().Where(actor => !actor.IsPlayer)) Add(trustRow).Show(actor);
        foreach (var flag in story.NarrativeEventsDatabase.GetAllEvents()) Add(flagRow).Show(flag);
    }

    protected override void OnHidden()
    {
        foreach (var row in rows.Transform.Children.ToArray()) Destroy(row.Object);
    }

    T Add<T>(T template) where T : Component => template.Object.Instantiate(rows).GetComponent<T>()!;
}

/// <summary>A name, and a value between two buttons.</summary>
public abstract class DebugToggle : BaseBehaviour
{
    [Authored] protected Label nameText = null!, valueText = null!;

    public void UI_LeftButtonClicked() => Step(-1);

    public void UI_RightButtonClicked() => Step(1);

    /// <summary>Changes the value, and shows it.</summary>
    protected abstract void Step(int direction);
}

public sealed class NarrativeEventDebugToggle : DebugToggle
{
    static NarrativeEventController Flags => NarrativeController.Instance.EventsController;

    public void Show(NarrativeEventsDatabase.EventData flag) =>
        (nameText.Text, valueText.Text) = (flag.eventId, $"{Flags.GetEventStatus(flag.eventId)}");

    protected override void Step(int direction)
    {
        Flags.SetEventStatus(nameText.Text, !Flags.GetEventStatus(nameText.Text));
        valueText.Text = $"{Flags.GetEventStatus(nameText.Text)}";
    }
}

public sealed class RelationshipDebugToggle : DebugToggle
{
    public const int RelationshipChangeAmount = 5;

    string actorId = "";

    static NarrativeRelationshipController Trust => NarrativeController.Instance.RelationshipController;

    public void Show(NarrativeActorDatabase.CharacterData actor)
    {
        actorId = actor.characterId;
        nameText.Text = LocManager.GetTextViaLocHashID(actor.characterName.locId, LocLanguages.English);
        valueText.Text = $"{Trust.GetRelationshipPoints(actorId)}";
    }

    protected override void Step(int direction)
    {
        Trust.IncrementRelationshipPoints(actorId, direction * RelationshipChangeAmount);
        valueText.Text = $"{Trust.GetRelationshipPoints(actorId)}";
    }
}
