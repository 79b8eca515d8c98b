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
    public void Clicks_are_blocked_as_soon_as_a_lesson_starts_even_before_the_screen_darkens()
    {
        ComeHome(new Player { Stars = 1 });
        Tutorial.RunFTUE(NarrativeChoice_YourHonor, true, false).Forget();      // begins with a pause
        Frames(1);
        ClickObject("PlayButton/Play");
        Pass(1);
        Assert.Equal("HubWorld.MainMenu", GameFSM.FSM.CurrentStatePath);
    }

    [Fact]
    public void A_lesson_steps_aside_while_a_popup_is_open_and_ignores_the_popups_clicks()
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
    public void A_lesson_waiting_for_a_missing_screen_blocks_no_clicks_and_ends_when_the_player_leaves()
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
    public void Leaving_the_task_list_while_its_cards_slide_in_postpones_the_lesson_to_the_next_visit()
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
