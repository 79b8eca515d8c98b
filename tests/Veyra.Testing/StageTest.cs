using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Events;
using Veyra.StoryScenes;
using Veyra.UI;

namespace Veyra.Tests.Story;

/// <summary>Reads scenes on screen, with the pointer.</summary>
public abstract class StageTest : PlayedGameTest
{
    protected const float Blink = 0.15f;

    /// <summary>Picks one of the available answers, unless a test clicks one itself.</summary>
    protected Func<List<Button>, Button> Choose { get; set; } = offered => offered[0];

    protected static NarrativeController Controller => NarrativeController.Instance;

    protected static bool IsReading => Controller.CurrentState != NarrativeController.ControllerState.NotInDialogueScene;

    protected static NarrativeDialogueBox? Box => Controller.Object.GetComponentInChildren<NarrativeDialogueBox>();

    /// <summary>The text in the box, whether or not it has fully appeared.</summary>
    protected static string Line => Box?.Transform.Find("Body/Words")!.Object.GetComponent<Label>()!.Text ?? "";

    /// <summary>The buttons of the answers available now.</summary>
    protected static List<Button> Offered
    {
        get
        {
            var screen = Panels.PanelIsActive(UIPanelIds.Phone) ? Panels.GetPanel(UIPanelIds.Phone).Object : Controller.Object;
            var words = screen.GetComponentsInChildren<NarrativeDialogueChoiceButton>().Where(answer => answer.IsAvailable);
            return [.. words.Concat<Component>(screen.GetComponentsInChildren<NarrativeItemChoiceButton>())
                .Select(answer => answer.GetComponentInChildren<Button>()!)];
        }
    }

    /// <summary>Opens a scene that belongs to no task, or a task's scene without its task.</summary>
    protected static void Open(string address)
    {
        EventManager.Fire(Controller, new RequestNarrativeViaAddressableKey { narrativeAddress = address });
        AwaitScene();
    }

    private protected static void Open(NarrativeGraph scene)
    {
        EventManager.Fire(Controller, new NarrativeEvents.RequestNarrative { dialogueScene = scene });
        AwaitScene();
    }

    protected static void AwaitScene() =>
        StepUntil(() => IsReading && !Service.Get<ILoadingTransitionService>().IsCovering, seconds: Blink);

    protected static void Pass(float seconds) => Step((int)MathF.Ceiling(seconds / Blink), Blink);

    protected static void Tap() => ClickAt(new(Screen.Width / 2f, Screen.Height * 0.85f));

    protected static void ClickOn(Component thing) => ClickAt(Panels.UICamera!.WorldToScreen(thing.Transform.Position));

    /// <summary>Reads on until the condition holds or the scene is over.</summary>
    protected void ReadUntil(Func<bool> condition)
    {
        for (int acts = 0; IsReading && !condition(); acts++)
        {
            if (acts > 1500) Assert.Fail($"The scene is stuck at {Controller.CurrentActiveNodeId}.{Troubles}");
            Act();
        }
    }

    protected void ReadUntil(string words)
    {
        ReadUntil(() => Line.Contains(words));
        Assert.Contains(words, Line);
    }

    /// <summary>Reads on until answers can be clicked.</summary>
    protected void ReadUntilAsked()
    {
        ReadUntil(() => Offered.Count > 0);
        Pass(0.6f);
    }

    protected void ReadToTheEnd() => ReadUntil(() => false);

    /// <summary>Does the one thing that the screen asks for.</summary>
    protected void Act()
    {
        if (BackKey.IsHeldUp) Tap();
        else if (Panels.PanelIsActive(UIPanelIds.StylesFTUEPresets)) ClickIfShown(Panels.GetPanel<PNL_StylesFTUEPresets>(), "Confirm");
        else if (Panels.PanelIsActive(UIPanelIds.StylesFTUEVersion))
        {
            var editor = Panels.GetPanel<PNL_StylesFTUEVersion>();
            ClickIfShown(editor, "Done");
            ClickIfShown(editor, "Go");
        }
        else if (Panels.PanelIsActive(UIPanelIds.TaskCompletedRewards))
            Panels.GetPanel<PNL_ChapterComplete>(UIPanelIds.TaskCompletedRewards).UI_GoOn();
        else if (Panels.GetPanel<PNL_ApartmentSelection>() is { CurrentState: UIPanel.PanelOnState } keys)
        {
            keys.GetComponentInChildren<UI_ApartmentKey>()!.UI_Choose();
            Pass(0.3f);
            ClickIfShown(keys, "Move in");
        }
        else if (Offered.Count > 0) Answer();
        else Tap();
        Step(1, Blink);
        AssertLabelsFit();
    }

    void Answer()
    {
        Pass(0.6f);
        AssertLabelsFit();
        if (BackKey.IsHeldUp || Offered is not { Count: > 0 } offered) return;
        ClickOn(Choose(offered));
        Pass(0.3f);
        ClickIfShown(Controller, "Confirm");
        Pass(0.6f);
    }

    static void ClickIfShown(Component screen, string name)
    {
        if (screen.GetComponentsInChildren<Button>().Find(button => button.Name == name) is { } button) ClickOn(button);
    }

    static void ClickAt(System.Numerics.Vector2 place) => Mouse.Click(place, framesAfter: 1);
}
