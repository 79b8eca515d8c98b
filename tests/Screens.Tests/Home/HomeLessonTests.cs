using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Tests.Shell;
using static Veyra.Core.FTUESectionId;

namespace Veyra.Tests.Home;

public sealed class HomeLessonTests : LessonTest
{
    [Theory]
    [InlineData(HubWorldIntroduction, 0, 1, 5, 2, "TasksMenu")]
    [InlineData(SecondNarrativeToMatch3, 0, 2, 0, 1, "Match3")]
    [InlineData(Match3ToMainMenu, 0, 2, 5, 1, "TasksMenu")]
    [InlineData(HubWorldFullIntroduction, 0, 3, 5, 1, "HubWorld.EnvironmentCustomisation")]
    [InlineData(HubWorldCharacterStyle, 1, 1, 0, 1, "HubWorld.MainMenu")]
    [InlineData(Goals, 2, 1, 0, 2, "HubWorld.Goals")]
    public void Due_home_lessons_lead_to_the_right_screen(FTUESectionId lesson, int chapter, int tasks, int stars, int lines, string state)
    {
        StartGame(new Player { Level = 4, Chapter = chapter, TasksDone = tasks, Stars = stars, Reputation = 100, LessonsLeft = [lesson] });
        Assert.Equal(lines, Follow(lesson).Count);
        StepUntil(() => GameFSM.FSM.CurrentStatePath.StartsWith(state), seconds: LongFrame);
        Assert.Empty(Faults);
    }
}
