using Larkspur.GameFramework;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.TaskSystem;
using Veyra.Tests.Story;
using Veyra.Tutorial;
using Veyra.UI;
using static Veyra.Core.FTUESectionId;

namespace Veyra.Tests.Shell;

public sealed class SceneLessonTests : StageTest
{
    static FTUEService Tutorial => Service.Get<FTUEService>();

    /// <summary>Reads on until Ines speaks in that lesson, and checks the screen.</summary>
    void ReadUntil(FTUESectionId lesson)
    {
        ReadUntil(() => Tutorial.ActiveFTUE == lesson);
        StepUntil(() => Panels.PanelIsActive(UIPanelIds.FTUEDialogue) && !Panels.PanelsAnimating, seconds: Blink);
        LessonTest.Examine($"scene-{lesson}");
    }

    [Fact]
    public void The_first_scenes_lessons_on_outfits_and_answers_survive_closing_the_game()
    {
        foreach (var last in (FTUESectionId[])[PickingStyle, NarrativeChoice_YourHonor])
        {
            StartGame();
            Click("Play");
            AwaitScene();
            ReadUntil(last);
            CloseGame();
        }
        StartGame();
        Click("Play");
        AwaitScene();
        ReadToTheEnd();
        Assert.True(Tutorial.HasCompletedFTUE(PickingStyle) && Tutorial.HasCompletedFTUE(NarrativeChoice_YourHonor));
        Assert.Equal("", Troubles);
    }

    [Fact]
    public void The_room_lesson_is_repeated_with_its_scene_if_the_game_was_closed_during_it()
    {
        var lesson = EnvironmentCustomisation_Flower;
        ComeHome(new Player { Level = 4, TasksDone = 2, Stars = 2, LessonsLeft = [lesson] });
        Assert.DoesNotContain("Home", Service.Get<EnvironmentService>().CurrentEnvironmentId);     // the scene has to show it
        OpenNextTask();
        ReadUntil(lesson);
        Tap();
        Pass(1);
        LessonTest.Examine($"scene-{lesson}-2");

        RestartGame();
        DismissGreetings();
        OpenNextTask();
        ReadUntil(lesson);
        ReadToTheEnd();
        StepUntil(() => Service.Get<TaskSystemService>().HasCompletedTask("Task_0-3"), seconds: Blink);
        Assert.True(Tutorial.HasCompletedFTUE(lesson));
        Assert.Equal("", Troubles);

        static void OpenNextTask()
        {
            ClickOn(GUIDTag.Find("Hub_Story")!.GetComponent<Button>()!);
            Pass(2);
            if (Scenes.FindAll<UI_TaskButton>().FirstOrDefault(card => card.IsActiveAndEnabled) is { } first) ClickOn(first);
            AwaitScene();
        }
    }

    [Fact]
    public void The_scene_waits_while_the_jury_lesson_is_shown_and_then_continues()
    {
        ComeHome(new Player { Level = 4, TasksDone = 2, Credits = 900, Coins = 9000, IsDeveloper = true, LessonsLeft = [CourtCaseJury] });
        Open("stories/rehearsal/rehearsal");
        ReadUntil(CourtCaseJury);
        Pass(5);
        Assert.False(Controller.Object.GetComponentInChildren<CourtCaseFlowScreeenHandler>()!.IsReadyToMoveOn);
        ReadUntil("Act three");
        Assert.True(Tutorial.HasCompletedFTUE(CourtCaseJury));
    }
}
