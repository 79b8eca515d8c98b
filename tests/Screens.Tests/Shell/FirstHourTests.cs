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
    static readonly FTUESectionId[] inOrder =
    [
        Match3Introduction, HubWorldIntroduction, TasksMenuTask01Introduction, SecondNarrativeToMatch3, Match3_Rocket, Match3_Blockers,
        Match3ToMainMenu, ReputationEarned1, ReputationEarned2, HubWorldFullIntroduction, ApartmentMenu1, ApartmentMenu2, ApartmentMenu3,
        Match3_Homing, Match3_TurnCount, Match3_Bomb, Match3_Rainbow, Match3_Combo, HubWorldCharacterStyle, CharacterStyle, Match3_Ice,
        Match3_StaplerBooster, Match3_Carpet, Match3_Boosters, Match3_GravCollectables, UnlockChapter, Goals,
    ];

    /// <summary>The task list and the wardrobe come in over the room by themselves, and need no cover.</summary>
    static readonly string[] openChanges = ["HubWorld > TasksMenu", "TasksMenu > HubWorld", "HubWorld > Style", "Style > HubWorld"];

    readonly List<(FTUESectionId Lesson, string Line)> heard = [];
    readonly HashSet<string> uncovered = [];
    readonly List<string> trail = [];

    static string State => GameFSM.FSM.CurrentStatePath;

    /// <summary>Thirds of a second for which a screen is looked at, so that its lesson can begin.</summary>
    static int Patience => ModalPanel.Top?.GetComponent<PNL_Popup_RankUp>() != null || PNL_Currency.IsInDecorationScreen ? 12 : 1;

    static PNL_EnvironmentDecorations Decorations => Panels.GetPanel<PNL_EnvironmentDecorations>();

    /// <summary>With or without the veil.</summary>
    static bool ShowsLine => Panels.PanelIsActive(UIPanelIds.FTUEDialogue);

    static bool IsCovered => Service.Get<ILoadingTransitionService>().IsCovering;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Every_lesson_comes_and_closing_the_game_in_it_leaves_nobody_stuck(bool closesAtEachLine)
    {
        Start();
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
            Step(3, 0.1f);
            if (IsCovered || Panels.PanelsAnimating) continue;
            if (ShowsLine && Tutorial.FTUEActive) Listen(closesAtEachLine);
            else if (idle >= Patience && (!Tutorial.FTUEActive || ActiveStep is Decoration_FTUEStep)) GoOn();
        }
        Assert.Empty(Faults);
        Assert.DoesNotContain(uncovered, change => !openChanges.Contains(change));
        if (!closesAtEachLine) Assert.Equal(inOrder, heard.Select(said => said.Lesson).Distinct());
    }

    [Fact]
    public void The_pass_is_taught_when_it_is_first_opened()
    {
        ComeHome(new Player { Chapter = 2, Level = 25, LessonsLeft = [SeasonPass_2, SeasonPass_3, SeasonPass_4] });
        ClickObject("Events/Pass");
        StepUntil(() => Tutorial.ActiveFTUE == SeasonPass_2 && ShowsLine, seconds: LongFrame);
        Snap("SeasonPass_2");
        Assert.Equal(2, Follow(SeasonPass_3).Count + Follow(SeasonPass_4).Count);
        Assert.Empty(Faults);
    }

    [Fact]
    public void Nothing_can_be_pressed_before_the_veil_is_there()
    {
        StartGame(new Player { Stars = 1 });
        DismissGreetings();
        Tutorial.RunFTUE(NarrativeChoice_YourHonor, true, false).Forget();      // begins with a pause
        Frames(1);
        ClickObject("PlayButton/Play");
        Pass(1);
        Assert.Equal("HubWorld.MainMenu", State);
    }

    [Fact]
    public void A_lesson_whose_target_is_covered_is_given_up_and_comes_again()
    {
        StartGame(new Player { LessonsLeft = [SecondNarrativeToMatch3] });
        StepUntil(() => InesSpeaks, seconds: LongFrame);
        Panels.Show(UIPanelIds.Settings);
        Pass(2);
        Assert.False(Tutorial.FTUEActive || ShowsLine || Tutorial.HasCompletedFTUE(SecondNarrativeToMatch3));
        Press(Key.Escape);
        Assert.Single(Follow(SecondNarrativeToMatch3));
    }

    [Fact]
    public void A_lesson_that_waits_in_vain_lets_go_of_the_pointer()
    {
        ComeHome(new Player());
        Await(Tutorial.RunFTUE(TasksMenuTask01Introduction, true, false));      // the list isn't open
        Frames(2);
        ClickObject("PlayButton/Play");
        Reach("PreGame");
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

    void Listen(bool closesAtEachLine)
    {
        var said = (Tutorial.ActiveFTUE!.Value, Line);
        if (!heard.Contains(said))
        {
            heard.Add(said);
            if (closesAtEachLine && (User.CurrentMatch3Level <= 2 || !FSM_Match3.IsIn("PlayLevel")))
            {
                CloseGame();
                Now += TimeSpan.FromMinutes(25);    // leaving a level costs a heart
                trail.Add($"closed at {said}");
                Start();
                return;
            }
            if (!closesAtEachLine) Examine($"hour-{heard.Count:00}-{said.Value}");
        }
        if (ActiveStep is WaitTapEnvironmentItemButton_FTUEStep)
            ClickOn(Decorations.GetClickableEnvironmentItemButtons()[0]);
        else if (ShowsLine && ActiveStep is not WaitCustomTrigger_FTUEStep) FinishStep();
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
