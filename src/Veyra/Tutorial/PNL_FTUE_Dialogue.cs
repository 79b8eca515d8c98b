using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.UI;

namespace Veyra.Tutorial;

/// <summary>What Ines says in a lesson.</summary>
public sealed class PNL_FTUE_Dialogue : UIPanel
{
    /// <summary>The last three are narrow: at the lower left, between two people's heads, and below the player's card.</summary>
    public enum DialoguePoisition { Top = 0, Bottom = 1, Center = 2, Corner = 3, Between = 4, Left = 5 }

    public sealed class DialogueBox
    {
        public DialoguePoisition Position;
        public SceneObject Container = null!;
        public UILocLabelBase Text = null!;
    }

    const string Speaker = "ines";

    [Authored] List<DialogueBox> dialogueBoxes = [];

    /// <summary>The box that the step asked for.</summary>
    DialogueBox? wanted;

    Tween stressing;

    /// <summary>The box that was shown last.</summary>
    public static DialogueBox? ActiveDialogueBox { get; private set; }

    [ProgramLoad]
    static void ForgetLine() => ActiveDialogueBox = null;

    static PNL_FTUE_Dialogue Panel => Service.Get<UIPanelService>().GetPanel<PNL_FTUE_Dialogue>(UIPanelIds.FTUEDialogue);

    public static void ShowDialogue(LocID text, DialoguePoisition position)
    {
        var panel = Panel;
        panel.wanted = panel.dialogueBoxes.Find(box => box.Position == position)
            ?? throw new InvalidOperationException($"No dialogue box found for position {position}");
        panel.ShowIn(panel.wanted, text);
        EventManager.Fire("FTUEBox", null);
        panel.UIPanelService.Show(UIPanelIds.FTUEDialogue);
        Service.Get<IEnvironmentService>().ToggleCharacterVisible(false);
    }

    /// <summary>Shows the line in its own box if that keeps an area of the world clear, or else in the first box that does.</summary>
    public static void KeepClearOf(Rectangle area)
    {
        var panel = Panel;
        if (!panel.IsActiveAndEnabled || ActiveDialogueBox is not { } shown) return;
        if (panel.BoxClearOf(area) is { } free && free != shown) panel.ShowIn(free, shown.Text.AssignedLocID!);
    }

    /// <summary>Draws attention to the current line.</summary>
    public static void Stress()
    {
        if (ActiveDialogueBox is not { } shown) return;
        var panel = Panel;
        panel.stressing.Complete();
        panel.stressing = shown.Container.Transform.PunchScale(new(0.08f, 0.08f, 0), 0.4f, vibrato: 5);
        Audio.Play("UI_Off");
    }

    public void HideAllDialogueBoxes()
    {
        ActiveDialogueBox = null;
        foreach (var box in dialogueBoxes) box.Container.SetActive(false);
    }

    protected override void OnInit()
    {
        HideAllDialogueBoxes();
        foreach (var portrait in Object.GetComponentsInChildren<UI_ActorPortrait>(includeInactive: true)) portrait.Show(Speaker);
    }

    static bool Covers(DialogueBox box, Rectangle area) => PNL_Darkenator.WorldArea(box.Container.Rect!).Overlaps(area);

    DialogueBox? BoxClearOf(Rectangle area)
    {
        if (!Covers(wanted!, area)) return wanted;
        foreach (var box in dialogueBoxes)
            if (!Covers(box, area)) return box;
        return null;
    }

    void ShowIn(DialogueBox box, LocID text)
    {
        HideAllDialogueBoxes();
        ActiveDialogueBox = box;
        box.Text.Set(text);
        box.Container.SetActive(true);
    }
}
