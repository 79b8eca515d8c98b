using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Tests.Story;
using Veyra.Tutorial;
using static Veyra.Core.FTUESectionId;

namespace Veyra.Tests.Shell;

public sealed class SceneLessonTests : StageTest
{
    static FTUEService Tutorial => Service.Get<FTUEService>();

    /// <summary>Reads on until Ines speaks in that lesson, and looks at it.</summary>
    void ReadUntil(FTUESectionId lesson)
    {
        ReadUntil(() => Tutorial.ActiveFTUE == lesson);
        StepUntil(() => Panels.PanelIsActive(UIPanelIds.FTUEDialogue) && !Panels.PanelsAnimating, seconds: Blink);
        LessonTest.Examine($"scene-{lesson}");
    }

    [Fact]
    public void The_first_scene_teaches_outfits_and_answers_also_after_the_game_was_closed_in_either()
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

    [Theory]
    [InlineData("stories/chapter-0/0-3", EnvironmentCustomisation_Flower)]
    [InlineData("stories/rehearsal/rehearsal", CourtCaseJury)]
    public void A_scene_goes_on_after_the_lesson_that_it_asks_for(string scene, FTUESectionId lesson)
    {
        ComeHome(new Player { Level = 4, TasksDone = 2, Credits = 900, Coins = 9000, IsDeveloper = true, LessonsLeft = [lesson] });
        Open(scene);
        ReadUntil(lesson);
        ReadUntil(() => !Tutorial.FTUEActive);
        Assert.True(Tutorial.HasCompletedFTUE(lesson) && IsReading);
    }
}
