using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using Veyra.UI;
using static Veyra.StoryScenes.MultipleChoiceBase;

namespace Veyra.Tests.Story;

/// <summary>Replaces all of a scene's screens: reads one batch per frame, and gives the answers it is told to.</summary>
public sealed class Reader : NarrativeScreenHandlerBase
{
    Task payment = Task.CompletedTask;

    /// <summary>The English text of every line and question shown.</summary>
    public List<string> Read { get; } = [];

    /// <summary>The answers to give, counted from 1. Once they are used up, it takes the first on offer.</summary>
    public Queue<int> Answers { get; } = [];

    public bool PrefersLastAnswers { get; set; }

    /// <summary>Makes it take paid answers wherever it can, and pay for them as the screens do.</summary>
    public bool Pays { get; set; }

    /// <summary>The text at which it stops.</summary>
    public string? StopsAt { get; set; }

    public override int Order => int.MinValue;

    public override Type[] NodeTypesToHandle => [typeof(NarrativeNodeBase)];

    public override bool IsReadyToMoveOn => payment.IsCompleted && (StopsAt is null || Read.LastOrDefault() != StopsAt);

    public override void StartHandler()
    {
        if (GetNodeOfType<DialogueNode>(NodesToResolve) is { } line) Read.Add(line.dialogueLocHandler.selfDefinedStringValue);
        if (GetNodeOfType<PhoneNode>(NodesToResolve) is { PremiumChoiceCost: > 0 } reply)
        {
            if (Pays) Buy(reply.PremiumChoiceCost, PremiumCurrency, () => reply.SetPremiumChoiceSelected(true));
            else reply.SetPremiumChoiceSelected(PrefersLastAnswers);
        }
        if (GetNodeOfType<MultipleChoiceBase>(NodesToResolve) is not { } question) return;
        var offered = AllChoices.Where(question.CanSelectChoice).ToList();
        if (question is EventClothingCorrectChoiceOnlySelectionNode outfits) offered.RemoveAll(outfits.HasChoiceBeenSelectedPreviously);
        if (offered.Count == 0) return;
        Read.Add(question.questionDialogueLocHandler.selfDefinedStringValue);
        var otherwise = PrefersLastAnswers ? offered[^1] : offered[0];
        if (Pays && question is not EventClothingSelectionNode && offered.Exists(question.IsPaidChoice))
        {
            var paid = offered.Find(question.IsPaidChoice);
            Buy(question.GetCurrencyCostForChoice(paid), question.GetCurrencyCodeForChoice(paid), () => question.OnChoiceSelected(paid));
        }
        else question.OnChoiceSelected(Answers.TryDequeue(out int answer) ? AllChoices[answer - 1] : otherwise);
    }

    void Buy(int cost, string currency, Action take) => payment = StoryAnswers.Buy(currency, cost, take, () => { });
}

/// <summary>The game with a <see cref="Reader"/> in its scenes.</summary>
public abstract class StoryTest : PlayedGameTest
{
    protected Reader Reader { get; private set; } = null!;

    protected List<NarrativeEvents.NarrativeSceneExited> Exits { get; } = [];

    protected static NarrativeController Controller => NarrativeController.Instance;

    protected static TaskSystemService Tasks => Service.Get<TaskSystemService>();

    protected static bool IsCovered => Service.Get<ILoadingTransitionService>().IsCovering;

    protected static TaskNode TaskNamed(string name) => Tasks.TaskSystemOverviewNode.GetTaskNodeWithId(TaskNode.IdOf(name))!;

    /// <summary>Builds a scene, and numbers its texts automatically.</summary>
    internal static NarrativeGraph SceneOf(string screenplay)
    {
        int number = 0;
        var lines = screenplay.Split('\n')
            .Select(line => line.Contains(": ") || line.TrimStart().StartsWith('*') ? $"{line} #{++number}" : line);
        return SceneBuilder.Build(new("stories/trial", string.Join('\n', lines)));
    }

    /// <param name="player">Null restarts the game for the previous player.</param>
    protected void Begin(Player? player)
    {
        if (player is null) RestartGame();
        else StartGame(player);
        SeatReader();
    }

    protected void SeatReader()
    {
        DismissGreetings();
        Reader = new SceneObject("Reader", Controller.Object).AddComponent<Reader>();
        Controller.Initialise(Controller.ActorDatabase, Controller.EnvironmentsDatabase, Controller.NarrativeItemsDatabase,
            Controller.NarrativeEventsDatabase);
        EventManager.Listen<NarrativeEvents.NarrativeSceneExited>((_, exit) => Exits.Add(exit));
    }

    protected static void Until(Func<bool> condition) => StepUntil(condition, frames: 1200, seconds: 0.1f);

    protected static void UntilIn(string statePath)
    {
        Until(() => GameFSM.FSM.CurrentStatePath == statePath && !IsCovered && !Panels.PanelsAnimating);
        Step(8, 0.1f);
    }

    /// <summary>Plays a scene through the controller alone, until it ends or the reader stops.</summary>
    protected void Play(NarrativeGraph scene, string progress = "")
    {
        int exits = Exits.Count;
        Reader.Read.Clear();
        Panels.Show(UIPanelIds.Narrative);
        Controller.SetDialogueScene(scene, new object(), default, progress);
        Until(() => Exits.Count > exits || !Reader.IsReadyToMoveOn || TakeRewards());
    }

    /// <summary>Presses the drawer's button, if it is open.</summary>
    /// <returns>Always false, for use in a condition.</returns>
    protected static bool TakeRewards()
    {
        foreach (var drawer in Panels.GetPanels<PNL_ChapterComplete>()) drawer.UI_GoOn();
        return false;
    }

    protected void AssertNoErrors() => Assert.True(Troubles == "", Troubles);
}
