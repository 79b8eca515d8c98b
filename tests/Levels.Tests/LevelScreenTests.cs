using System.Numerics;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Match3;
using Veyra.UI;

namespace Veyra.Tests.Match3;

/// <summary>What stands beside the board: boosters, settings, and the columns themselves.</summary>
public sealed class LevelScreenTests : LevelFlowTest
{
    static void Begin(int moves, string goal, params string[] rows)
    {
        Player player = new() { Level = 14, Items = { ["booster_stapler"] = 1, ["booster_spiralbomb"] = 1, ["booster_wildcard"] = 1 } };
        Open(player, () => Draw(new DrawnLevel { board = [.. rows], refills = false, TurnCount = moves, goals = new() { ["r"] = goal } }));
        Begin();
    }

    static string Gems => string.Join('/', Enumerable.Range(0, Rules.BoardState.Tiles.Height).Select(RowOf));

    [Theory]
    [InlineData("Stapler slot", 4, 0, "RGRR./YBYBY/BYBYB")]
    [InlineData("Spiral slot", 2, 1, "...../...../.....")]
    public void An_armed_booster_is_used_on_the_clicked_square(string slot, int x, int y, string left)
    {
        Begin(moves: 5, goal: "9", "rgrrb", "ybyby", "bybyb");
        ClickObject(slot);
        Tap(x, y);
        Assert.Null(Boosters.EnabledBooster);
        StepUntil(() => Boosters.BoosterIsActive);
        StepUntil(() => !Boosters.BoosterIsActive);
        Frames(20);
        Assert.Equal((left, 5), (Gems, Rules.TurnsRemaining));
        Frames(60);
        var tool = Find(slot).Transform.Find("Tool")!;
        Assert.Null(Seek($"{slot}/Badge"));     // it was the only one
        Assert.Equal(Vector3.Zero, tool.GetChild(0).LocalPosition);
    }

    [Fact]
    public void Paint_turns_the_second_most_common_colour_into_the_most_common_one()
    {
        Begin(moves: 5, goal: "9", "rgrrb", "ybyby", "bybyb");
        ClickObject("Paint slot");
        Tap(2, 1);
        StepUntil(() => Boosters.BoosterIsActive);
        StepUntil(() => !Boosters.BoosterIsActive);
        StepUntilRest();
        Assert.DoesNotContain("Y", Gems);
        Assert.DoesNotContain(Log, line => line.Kind != LogKind.Info);
    }

    [Theory]
    [InlineData("the slot")]
    [InlineData("Escape")]
    [InlineData("the other button")]
    [InlineData("a press beside the board")]
    public void An_armed_booster_can_be_cancelled(string way)
    {
        Begin(moves: 5, goal: "9", "rgrrb", "ybyby", "bybyb");
        ClickObject("Stapler slot");
        Assert.Equal(BoosterType.Stapler, Boosters.EnabledBooster);
        if (way == "the slot") ClickObject("Stapler slot");
        else if (way == "Escape") Press(Key.Escape);
        else if (way == "the other button") ClickObject("Stapler slot", PointerButton.Secondary);
        else Tap(2, 5);
        Assert.Equal((null, true), (Boosters.EnabledBooster, FSM_Match3.FSM.IsInState("PlayLevel")));
        Tap(4, 0);
        StepUntilRest();
        Assert.Equal("RGRRB/YBYBY/BYBYB", Gems);
    }

    [Fact]
    public void Gems_can_be_swapped_by_two_clicks_and_this_setting_is_saved()
    {
        Begin(moves: 5, goal: "9", "rgrrb", "ybyby", "bybyb");
        ClickObject("Gear");
        Snap("settings");
        Assert.Null(Seek("Debug"));
        ClickObject("Tap");
        Press(Key.Escape);
        Assert.Equal((null, true), (Seek("Settings"), FSM_Match3.IsIn("PlayLevel")));
        Tap(0, 0);
        Tap(1, 0);
        StepUntilRest();
        Assert.Equal(4, Rules.TurnsRemaining);
        Await(FSM_Match3.GoHome());
        Pass(0.5f);
        RestartGame();
        Assert.True(User.SecondaryData.Match3TapControlScheme);
    }

    [Fact]
    public void Testers_can_win_a_level_from_its_settings()
    {
        Open(new Player { Level = 14, IsDeveloper = true },
            () => Draw(new DrawnLevel { board = ["rgrrb"], goals = new() { ["r"] = "9" } }));
        VeyraServerSettings.Settings.DebugToolsEnabled = true;
        Begin();
        ClickObject("Gear");
        Click("Win");
        StepUntil(() => !FSM_Match3.IsIn("PlayLevel"));
    }

    [Fact]
    public void Board_sections_that_are_not_in_play_are_hidden()
    {
        ComeHome(new Player { Level = 8 });
        var levels = Enumerable.Range(1, VeyraServerSettings.Settings.MaxMatch3Level).Select(Match3LevelService.KeyOf);
        Open(levels.Select(GameContent.Load<Match3Level>).First(level => level.Sections.Length > 1));
        Begin();
        Snap("sections");
        var section = Service.Get<Match3CameraService>().ActiveSectionBounds;
        Assert.Equal(section.Right / Screen.Width, Find("PNL_Match3SectionBackground/Right").Rect!.AnchorMin.X, 0.001f);
        Await(FSM_Match3.GoHome());
        DismissGreetings();
        Open(SmallLevel(5, 9));
        Assert.Null(Seek("PNL_Match3SectionBackground/Right"));
    }

    [Theory]
    [InlineData(1440, 9, 1)]
    [InlineData(1440, 12, 0.75f)]
    [InlineData(1920, 9, 1)]
    [InlineData(1920, 12, 1)]
    [InlineData(2520, 12, 1)]
    public void The_side_columns_fit_beside_the_board_at_every_window_size(int width, int columns, float size)
    {
        string row = new('*', columns);
        Begin(moves: 5, goal: "9", [.. Enumerable.Repeat(row, 9)]);
        Screen.Resize(width, 1080);
        Frames(2);
        const float frame = 24 / 108f;
        float board = Camera.Main!.WorldToScreen(Board.BoardToWorldPosition(Int2.Zero) - new Vector3(0.5f + frame, 0, 0)).X;
        var corners = new Vector3[4];
        Find("PNL_Match3/Left").Rect!.GetWorldCorners(corners);
        var (left, right) = (Panels.UICamera!.WorldToScreen(corners[0]).X, Panels.UICamera.WorldToScreen(corners[2]).X);
        Assert.True(left >= 10 && right <= board - 10, $"The column reaches from {left} to {right}, the board begins at {board}.");
        Assert.Equal(left, board - right, 1f);
        Assert.Equal(size, Find("PNL_Match3/Left").Transform.LocalScale.X, 0.01f);
        Find("Leave").Rect!.GetWorldCorners(corners);
        float scale = Find("PNL_Match3/Left").GetComponentInParent<Canvas>()!.ScaleFactor;
        Assert.Equal(96, (Panels.UICamera.WorldToScreen(corners[2]) - Panels.UICamera.WorldToScreen(corners[0])).X / scale, 1f);
    }
}
