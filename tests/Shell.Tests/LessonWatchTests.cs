using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.UI;
using static Veyra.Core.FTUESectionId;

namespace Veyra.Tests.Shell;

/// <summary>Lessons while something else happens: popups, long waits, a player who goes elsewhere.</summary>
public sealed class LessonWatchTests : LessonTest
{
    [Fact]
    public void Nothing_can_be_pressed_before_the_veil_is_there()
    {
        ComeHome(new Player { Stars = 1 });
        Tutorial.RunFTUE(NarrativeChoice_YourHonor, true, false).Forget();      // begins with a pause
        Frames(1);
        ClickObject("PlayButton/Play");
        Pass(1);
        Assert.Equal("HubWorld.MainMenu", GameFSM.FSM.CurrentStatePath);
    }

    [Fact]
    public void A_lesson_stands_aside_for_a_popup_however_long_that_is_read_and_takes_none_of_its_presses()
    {
        StartGame(new Player { Stars = 1, LessonsLeft = [HubWorldIntroduction] });
        StepUntil(() => InesSpeaks, seconds: LongFrame);
        string line = Line;
        Panels.GetPopup(UIPopupIds.PopupNotEnoughLives).ShowPopup();
        Step(60, 0.3f);
        Snap("aside");
        Assert.False(ShowsLine);
        ClickObject("Close");
        Assert.Equal(line, Follow(HubWorldIntroduction)[0]);
    }

    [Fact]
    public void A_lesson_that_waits_in_vain_lets_go_of_the_pointer_and_is_given_up_only_with_its_screen()
    {
        ComeHome(new Player { LessonsLeft = [TasksMenuTask01Introduction] });
        var lesson = Tutorial.RunFTUE(TasksMenuTask01Introduction, false, false);   // the list isn't open
        Step(60, 0.3f);
        Assert.False(lesson.IsCompleted || ShowsLine);
        ClickObject("PlayButton/Play");
        Reach("PreGame");
        Await(lesson);
        Assert.False(Tutorial.FTUEActive || Tutorial.HasCompletedFTUE(TasksMenuTask01Introduction));
        Begin();
    }

    [Fact]
    public void Whoever_leaves_the_tasks_while_their_cards_slide_in_has_the_lesson_next_time()
    {
        ComeHome(new Player { Level = 3, TasksDone = 1, Stars = 1, LessonsLeft = [TasksMenuTask01Introduction] });
        ClickObject("StoryButton");
        var list = Panels.GetPanel(UIPanelIds.TaskSelection);
        StepUntil(() => list.CurrentState == UIPanel.PanelOnState && list.GetComponentInChildren<UI_TaskButton>() is { IsMoving: true });
        Frames(2);
        Await(FSM_TaskMenu.GoHome());
        Pass(3);
        Assert.Empty(Faults);
        Assert.False(Tutorial.FTUEActive);
        ClickObject("StoryButton");
        Follow(TasksMenuTask01Introduction);
    }
}
