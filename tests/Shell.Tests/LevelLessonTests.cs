using System.Reflection;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Tutorial;
using static Veyra.Core.FTUESectionId;

namespace Veyra.Tests.Shell;

public sealed class LevelLessonTests : LessonTest
{
    static void OpenAndBegin(int level, FTUESectionId lesson)
    {
        Open(new Player { Level = level, LessonsLeft = [lesson] });
        ClickObject("Play");
    }

    /// <summary>As if loaded from a file.</summary>
    static T Authored<T>(string field, object value) where T : new()
    {
        var made = new T();
        typeof(T).GetField(field, BindingFlags.Instance | BindingFlags.NonPublic)!.SetValue(made, value);
        return made;
    }

    [Fact]
    public void The_first_lesson_leads_from_the_pre_level_screen_to_the_first_match()
    {
        Open(new Player { LessonsLeft = [Match3Introduction] });
        var steps = Collect<StartedFTUEStepEvent>();
        Assert.Equal(3, Follow(Match3Introduction).Count);
        Assert.Equal(Rules.Level.TurnCount - 1, Rules.TurnsRemaining);
        Assert.Equal(6, steps[^1].FTUEStepIndex);
        Assert.Empty(Faults);
    }

    [Fact]
    public void Every_level_lesson_points_at_its_subject_and_restarts_if_the_game_was_closed()
    {
        var ofLevels = Enum.GetValues<FTUESectionId>().Where(lesson => $"{lesson}".StartsWith("Match3_", StringComparison.Ordinal));
        ComeHome(new Player { IsDeveloper = true, LessonsLeft = [.. ofLevels] });
        foreach (var row in Tutorial.AllLevelRows.OrderBy(row => row.Level))
        {
            Enter(row.Level);
            FollowToLastLine(row.FTUE, examines: true);
            Assert.True(Panels.GetPanel<PNL_Darkenator>().HandFTUE.IsShown, $"{row.FTUE} points at nothing.");
            bool onlyPoints = Tutorial.ActiveFTUESection!.Steps is [WaitForBoardRest_FTUEStep, WaitTapAboutPiece_FTUEStep];
            RestartGame();
            Assert.False(Tutorial.HasCompletedFTUE(row.FTUE));
            if (onlyPoints && row.FTUE != Match3_Blockers) continue;    // they change nothing, so one case covers all from here on

            Enter(row.Level);
            FollowToLastLine(row.FTUE);
            FinishStep();
            Assert.True(Tutorial.HasCompletedFTUE(row.FTUE));
            if (row.FTUE == Match3_StaplerBooster)
            {
                RestartGame();
                Assert.True(Tutorial.HasCompletedFTUE(row.FTUE));       // or its present would be given again
                continue;
            }
            FSM_Match3.GoHome();
            ReachHome();
        }
        Assert.All((BoosterType[])[BoosterType.Stapler, BoosterType.SpiralBomb, BoosterType.Wildcard],
            tool => Assert.Equal(1, Boosters.GetTotalOwnedBooster(tool)));
        Assert.Empty(Faults);

        static void Enter(int level)
        {
            DismissGreetings();
            User.CoreData.Match3Level = level;
            User.CoreData.Lives.ResetLives();
            Chance.Seed(level);     // what was just made stays on the board
            Open(level: null);
            if (!Tutorial.LevelHasPreGameFTUE(level)) ClickObject("Play");
        }
    }

    [Fact]
    public void Escape_during_a_level_lesson_only_asks_whether_to_quit()
    {
        OpenAndBegin(3, Match3_Blockers);
        StepUntil(() => Tutorial.FTUEActive, seconds: LongFrame);
        string? line = AwaitLine(Match3_Blockers);
        Press(Key.Escape);
        Rest();
        Assert.True(Panels.PanelIsActive(UIPopupIds.PopupCheckQuitApp) && FSM_Match3.IsIn("PlayLevel"));
        Click("Stay");      // doesn't count as an answer to Ines
        Rest();
        Assert.Equal(line, AwaitLine(Match3_Blockers));
        Press(Key.Space);
        StepUntil(() => Tutorial.HasCompletedFTUE(Match3_Blockers), seconds: LongFrame);
    }

    [Fact]
    public void A_swap_lesson_reacts_to_a_single_click_and_guides_both_clicks_in_click_to_swap_mode()
    {
        OpenAndBegin(8, Match3_Combo);
        StepUntil(() => ActiveStep is SwapTiles_FTUEStep && InesSpeaks, seconds: LongFrame);
        Rest();
        var (step, moves) = (ActiveStep!, Rules.TurnsRemaining);
        Drag(Fingertip, Fingertip);
        Pass(0.1f);
        Assert.NotEqual(1, PNL_FTUE_Dialogue.ActiveDialogueBox!.Container.Transform.LocalScale.X);

        User.SecondaryData.Match3TapControlScheme = true;
        for (int click = 1; click <= 2; click++)
        {
            Pass(0.2f);
            Snap($"lesson-click-{click}");
            Obey(step);
        }
        StepUntil(() => ActiveStep != step, seconds: LongFrame);
        Assert.Equal(moves - 1, Rules.TurnsRemaining);
    }

    [Fact]
    public void A_guided_swap_allows_no_other_move_until_it_is_cancelled()
    {
        OpenAndBegin(8, Match3_Combo);
        StepUntil(() => ActiveStep is SwapTiles_FTUEStep, seconds: LongFrame);
        var ended = Collect<CompletedFTUEEvent>();
        Panels.Hide(UIPanelIds.Darkenator);     // the board itself refuses
        int moves = Rules.TurnsRemaining;
        Swipe(6, 3, 7, 3);
        Pass(1);
        Assert.Equal(moves, Rules.TurnsRemaining);

        Tutorial.CancelFTUE(markAsComplete: false, forceClearActiveFTUE: false);
        Pass(0.2f);
        Assert.Equal(nameof(Match3_Combo), Assert.Single(ended).FTUESectionId);
        Assert.True(Tutorial.HasCompletedFTUE(Match3_Combo) && !Tutorial.FTUEActive && !Panels.PanelIsActive(UIPanelIds.FTUEDialogue));
        Swipe(6, 3, 7, 3);
        Pass(1);
        Assert.Equal(moves - 1, Rules.TurnsRemaining);
        Assert.Empty(Faults);
    }

    [Fact]
    public void A_guided_tap_sets_off_its_bomb_and_is_skipped_on_a_plain_gem()
    {
        Open(new Player { Level = 8 });
        Begin();
        int moves = Rules.TurnsRemaining;
        Await(Authored<TapTile_FTUEStep>("position", new Int2(4, 0)).RunStep(default));
        Assert.StartsWith("Tap was not valid", Assert.Single(Faults));

        var tap = Authored<TapTile_FTUEStep>("position", new Int2(1, 3));
        var lesson = tap.RunStep(default);
        Pass(1);
        Obey(tap);
        Await(lesson);
        Assert.Equal(moves - 1, Rules.TurnsRemaining);
    }

    [Fact]
    public void A_lesson_about_a_bomb_points_at_the_right_kind_of_bomb()
    {
        Open(new Player { Level = 8 });
        Begin();
        foreach (var (kind, column) in ((string, int)[])[("Homing", 6), ("Large", 2), ("VerticalRocket", 1)])
        {
            var step = Authored<WaitTapAboutPiece_FTUEStep>("piece", ContentCatalogue.Load<BaseFactory>($"settings/match3/bombs/{kind}"));
            var line = step.RunStep(default);
            Panels.Show(UIPanelIds.Darkenator);
            Frames(1);
            var square = Board_FTUEStep.AreaOf(Board_FTUEStep.PositionOf(new(column, 3), Rules.BoardState));
            Assert.True(square.Contains(Fingertip), $"The hand isn't on the {kind}.");
            Obey(step);
            Await(line);
        }
    }

    [Fact]
    public void A_lesson_variant_replaces_the_usual_lesson_only_while_it_is_active()
    {
        var (usual, shorter) = (new FTUESection(), Authored<FTUESection>("abVariants", new[] { "short" }));
        Assert.Equal([usual], FTUEService.ApplyVariants([shorter, usual], ["long"]));
        Assert.Equal([shorter], FTUEService.ApplyVariants([shorter, usual], ["long", "short"]));
    }

    [Fact]
    public void A_lesson_whose_gift_the_server_refuses_is_completed_and_leaves_the_level_playable()
    {
        Open(new Player { Level = 10, LessonsLeft = [Match3_StaplerBooster] });
        Network.Fail("GrantFTUEInGameBooster", Backend.Client.ApiErrorCode.InvalidRequest, times: 5);
        ClickObject("Play");
        StepUntil(() => Tutorial.HasCompletedFTUE(Match3_StaplerBooster), seconds: LongFrame);
        Assert.True(Find("Stapler slot").GetComponent<Button>()!.Interactable);
        Assert.False(Tutorial.FTUEActive || Panels.PanelIsActive(UIPanelIds.Darkenator));
    }
}
