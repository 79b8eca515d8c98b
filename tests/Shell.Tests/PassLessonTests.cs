using Veyra.Core;
using Veyra.UI;
using static Veyra.Core.FTUESectionId;

namespace Veyra.Tests.Shell;

public sealed class PassLessonTests : LessonTest
{
    static readonly FTUESectionId[] lessons = [SeasonPass_2, SeasonPass_3, SeasonPass_4];

    /// <summary>With an unclaimed prize.</summary>
    static void OpenPass()
    {
        ComeHome(new Player { Chapter = 2, Level = 25, IsDeveloper = true, LessonsLeft = lessons });
        User.CoreData.SeasonPassPoints = 23;
        Await(User.SaveCoreDataAsync("Some levels won"));
        ClickObject("Events/Pass");
    }

    [Fact]
    public void Closing_the_game_during_a_season_pass_lesson_repeats_that_lesson_next_time()
    {
        OpenPass();
        foreach (var lesson in lessons)
        {
            FollowToLastLine(lesson);
            RestartGame();
            DismissGreetings();
            ClickObject("Events/Pass");
            Assert.Single(Follow(lesson));
        }
        Assert.Empty(Faults);
    }

    [Fact]
    public void A_prize_claimed_between_two_season_pass_lessons_is_shown_before_the_next_lesson()
    {
        OpenPass();
        var saving = Network.HoldAnswer("SetObjects");
        Follow(SeasonPass_2);
        ClickObject("Claim");
        saving.Release();
        StepUntil(() => ModalPanel.Top!.GetComponent<PNL_SeasonPass_Popup>() is null, seconds: LongFrame);
        Pass(3);
        Snap("pass-prize");
        Assert.False(ShowsLine || Tutorial.HasCompletedFTUE(SeasonPass_3));
        ModalPanel.Top!.Close();
        Assert.Equal(2, Follow(SeasonPass_3).Count + Follow(SeasonPass_4).Count);
        Assert.Empty(Faults);
    }
}
