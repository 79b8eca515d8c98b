using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;
using Veyra.StoryScenes;
using Veyra.TaskSystem;
using Veyra.Tests.Story;
using Veyra.Tutorial;
using Veyra.UI;
using static Veyra.Core.FTUESectionId;

namespace Veyra.Tests.Shell;

/// <summary>From the title to the daily goals, going wherever Ines and the signposts lead. Levels win themselves.</summary>
public sealed class FirstHourTests : LessonTest
{
    /// <summary>In seconds.</summary>
    const float LongWhile = 7, IdleFrame = 0.33f;

    static readonly FTUESectionId[] inOrder =
    [
        Match3Introduction, HubWorldIntroduction, TasksMenuTask01Introduction, SecondNarrativeToMatch3, Match3_Rocket, Match3_Blockers,
        Match3ToMainMenu, ReputationEarned1, ReputationEarned2, HubWorldFullIntroduction, ApartmentMenu1, ApartmentMenu2, ApartmentMenu3,
        Match3_Homing, Match3_TurnCount, Match3_Bomb, Match3_Rainbow, Match3_Combo, HubWorldCharacterStyle, CharacterStyle, Match3_Ice,
        Match3_StaplerBooster, Match3_Carpet, Match3_Boosters, Match3_GravCollectables, UnlockChapter, Goals,
    ];

    /// <summary>The task list and the wardrobe have their own transition over the room, and need no cover.</summary>
    static readonly string[] openChanges = ["HubWorld > TasksMenu", "TasksMenu > HubWorld", "HubWorld > Style", "Style > HubWorld"];

    readonly List<(FTUESectionId Lesson, string Line)> heard = [];
    readonly HashSet<string> uncovered = [];
    readonly List<string> trail = [];
    int callsUnderWay;

    IEnumerable<FTUESectionId> LessonsHeard => heard.Select(said => said.Lesson).Distinct();

    static string State => GameFSM.FSM.CurrentStatePath;

    /// <summary>How long to stay on a screen, in thirds of a second, so that its lesson can begin.</summary>
    static int Patience => ModalPanel.Top?.GetComponent<PNL_Popup_RankUp>() != null || PNL_Currency.IsInDecorationScreen ? 12 : 1;

    static PNL_EnvironmentDecorations Decorations => Panels.GetPanel<PNL_EnvironmentDecorations>();

    static bool IsCovered => Service.Get<ILoadingTransitionService>().IsCovering;

    [Fact]
    public void Every_lesson_appears_in_order_even_with_a_slow_server_and_a_slow_reader()
    {
        Start();
        Network.Delay = async () =>
        {
            callsUnderWay++;
            await Wait.UnscaledSeconds(LongWhile);
            callsUnderWay--;
        };
        PlayTheHour(atNewLine: lesson =>
        {
            var step = ActiveStep;
            // The first case's fee arrives visibly at home. Until then, no purse shows it.
            if (FSM_Match3.IsIn("PreGame") && User.CurrentMatch3Level == 1) Assert.Equal("20", PNL_Currency.Instance.CoinTokensLabel.Text);
            Examine($"hour-{heard.Count:00}-{lesson}");
            Step((int)(LongWhile / IdleFrame), IdleFrame);
            Assert.True(ShowsLine && ActiveStep == step, $"{lesson} didn't wait for its reader.");
        });
        // The player may or may not come home between two levels.
        Assert.Equal(inOrder.OrderBy(IsOfLevel), LessonsHeard.OrderBy(IsOfLevel));

        static bool IsOfLevel(FTUESectionId lesson) => Tutorial.AllLevelRows.Any(row => row.FTUE == lesson);
    }

    /// <summary><see cref="LevelLessonTests"/> covers the lessons on the board, except the first.</summary>
    [Fact]
    public void Closing_the_game_during_any_lesson_line_never_blocks_the_player_or_loses_a_lesson()
    {
        Start();
        PlayTheHour(atNewLine: lesson =>
        {
            if (FSM_Match3.IsIn("PlayLevel") && lesson != Match3Introduction) return;
            CloseGame();
            Now += TimeSpan.FromMinutes(25);    // leaving a level costs a heart
            trail.Add($"closed in {lesson}");
            Start();
        });
        Assert.Equal(ReputationEarned2, LessonsHeard.SkipWhile(lesson => lesson != ReputationEarned1).ElementAt(1));
    }

    void PlayTheHour(Action<FTUESectionId> atNewLine)
    {
        for (int idle = 0; !Tutorial.HasCompletedFTUE(Goals); idle++)
        {
            string now = $"{State} {ModalPanel.Top?.Name} {Tutorial.ActiveFTUE} {ActiveStep?.GetType().Name} L{User.CurrentMatch3Level}";
            if (now != trail.LastOrDefault())
            {
                trail.Add(now);
                idle = 0;
            }
            if (idle == 200) Snap("stuck");
            Assert.True(idle < 200 && trail.Count < 500, $"Stuck: {string.Join('\n', trail.TakeLast(12))}{Troubles}");
            Step(3, callsUnderWay > 0 ? IdleFrame : 0.1f);
            if (IsCovered || Panels.PanelsAnimating) continue;
            if (ShowsLine && Tutorial.FTUEActive) Listen(atNewLine);
            else if (idle >= Patience && (!Tutorial.FTUEActive || ActiveStep is Decoration_FTUEStep)) GoOn();
        }
        Assert.Empty(Faults);
        Assert.DoesNotContain(uncovered, change => !openChanges.Contains(change));
        Assert.DoesNotContain(Log, line => line.Message.Contains("Giving up"));
        Assert.Empty(inOrder.Except(LessonsHeard));
    }

    void Start()
    {
        StartGame();
        var scenes = NarrativeController.Instance;
        new SceneObject("Reader", scenes.Object).AddComponent<Reader>();
        scenes.Initialise(scenes.ActorDatabase, scenes.EnvironmentsDatabase, scenes.NarrativeItemsDatabase, scenes.NarrativeEventsDatabase);
        string last = GameFSM.FSM.CurrentState!.Name;
        GameFSM.FSM.OnStateEntered += mode =>
        {
            if (!IsCovered) uncovered.Add($"{last} > {mode.Name}");
            last = mode.Name;
        };
    }

    void Listen(Action<FTUESectionId> atNewLine)
    {
        var said = (Lesson: Tutorial.ActiveFTUE!.Value, Line);
        if (!heard.Contains(said))
        {
            heard.Add(said);
            atNewLine(said.Lesson);
        }
        else if (ActiveStep is WaitTapEnvironmentItemButton_FTUEStep) ClickOn(Decorations.GetClickableEnvironmentItemButtons()[0]);
        else FinishStep();
    }

    static void GoOn()
    {
        if (FSM_Match3.IsIn("PreGame")) ClickObject("Play");
        else if (FSM_Match3.IsIn("Rewards") && Seek("Claim") != null) ClickObject("Claim");
        else if (ModalPanel.Top?.GetComponent<PNL_TaskSelection>() != null) ChooseTask();
        else if (ModalPanel.Top is { } popup)
        {
            Press(Key.Escape);
            if (!Panels.PanelsAnimating && ModalPanel.Top == popup) ClickOn(popup.Object.GetComponentsInChildren<Button>().LastOrDefault());
        }
        else if (State == "Splash") Click("Play");
        else if (FSM_HubWorld.CompletelyInMainMenu) ClickObject(WhereToFromHome());
        else if (FSM_Match3.IsIn("PlayLevel")) Win();
        else if (PNL_Currency.IsInDecorationScreen) Decorate();
        else if (PNL_Currency.IsInStyleScreen) Press(Key.Escape);
        else
            foreach (var drawer in Panels.GetPanels<PNL_ChapterComplete>()) drawer.UI_GoOn();
    }

    static bool CanGoOnInStory =>
        Service.Get<TaskSystemService>() is var tasks && (tasks.HasActiveTask || tasks.CanAffordNextTask(includeGate: true));

    static string WhereToFromHome() =>
        IsBetween(HubWorldCharacterStyle, CharacterStyle) ? "Menu/Wardrobe"
        : IsBetween(ReputationEarned2, ApartmentMenu2) ? "Menu/Decorate"
        : CanGoOnInStory && (User.CurrentMainStoryChapter < 2 || User.Narrative.IsChapterLocked) ? "StoryButton" : "PlayButton/Play";

    static bool IsBetween(FTUESectionId had, FTUESectionId next) => Tutorial.HasCompletedFTUE(had) && !Tutorial.HasCompletedFTUE(next);

    static void Decorate() => ClickOn(IsBetween(ReputationEarned2, ApartmentMenu2)
        ? Decorations.GetActiveDecorationNodes().FirstOrDefault(pin => pin.UnlockedInNextAvailableTask)?.Button
        : Decorations.ExitButton);

    static void ChooseTask()
    {
        if (!CanGoOnInStory || User.CurrentMainStoryChapter == 2 && !User.Narrative.IsChapterLocked) Press(Key.Escape);
        else if (Texts("Open").Any()) Click("Open");
        else ClickOn(Scenes.FindAll<UI_TaskButton>().FirstOrDefault(card => card.IsActiveAndEnabled));
    }

    static void Win()
    {
        int level = User.CurrentMatch3Level;
        if (Tutorial.LevelHasFTUE(level) && !Tutorial.HasCompletedLevelFTUE(level)) return;
        Rules.SetRemainingTurns(1);
        foreach (var goal in Rules.Goals) goal.InstantlyCompleteGoal();
    }

    static void ClickOn(Component? target)
    {
        if (target is null) return;
        var middle = PNL_Darkenator.WorldArea(target.Object.Rect!).Center;
        Drag(middle, middle);
    }
}
