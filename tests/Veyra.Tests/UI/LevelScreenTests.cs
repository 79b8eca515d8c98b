using System.Numerics;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;
using Veyra.Match3;
using Veyra.Tests.Match3;

namespace Veyra.Tests.UI;

/// <summary>Plays whole levels with the mouse: boosters, the way out, and what follows a level.</summary>
public sealed class LevelScreenTests : LevelOnScreen
{
    static Match3BoosterService Boosters => Service.Get<Match3BoosterService>();

    static void Begin(int moves, string goal, params string[] rows)
    {
        StartGame();
        var marker = new SceneObject("Level to test").AddComponent<Match3TestLevel>();
        marker.Seed = 7;
        marker.TestLevel = Draw(new DrawnLevel { board = [.. rows], refills = false, TurnCount = moves, goals = new() { ["r"] = goal } });
        StepUntilPlaying();
    }

    static void StepUntilPlaying()
    {
        StepUntil(() => FSM_Match3.FSM.IsInState("PlayLevel") && Level.IsPlayingLevel && !Panels.PanelsAnimating);
        StepUntilRest();
    }

    /// <summary>The first of this name on the screens that are shown.</summary>
    static SceneObject Find(string name)
    {
        return Scenes.FindAll<UIPanel>().Where(panel => panel.IsActiveAndEnabled).Select(panel => Below(panel.Transform)).First(found => found != null)!;

        SceneObject? Below(Transform at)
        {
            if (!at.Object.ActiveSelf) return null;
            if (at.Object.Name == name) return at.Object;
            for (int i = 0; i < at.ChildCount; i++)
                if (Below(at.GetChild(i)) is { } found) return found;
            return null;
        }
    }

    static void ClickObject(string name, PointerButton button = PointerButton.Primary)
    {
        InputFeed.MovePointer(Panels.UICamera!.WorldToScreen(Find(name).Transform.Position));
        Frames(2);
        InputFeed.PressPointer(button);
        Frames(2);
        InputFeed.ReleasePointer(button);
        Frames(2);
    }

    static string Gems => string.Join('/', Enumerable.Range(0, Rules.BoardState.Tiles.Height).Select(RowOf));

    [Theory]
    [InlineData("Stapler slot", 4, 0, "RGRR./YBYBY/BYBYB")]
    [InlineData("Spiral slot", 2, 1, "...../...../.....")]
    public void A_booster_is_armed_and_used_on_a_square(string slot, int x, int y, string left)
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
        Assert.Equal(Vector3.Zero, tool.GetChild(0).LocalPosition);
    }

    [Fact]
    public void Paint_gives_the_second_colour_the_first()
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
    public void An_armed_booster_can_be_put_back(string way)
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
    public void A_won_level_pays_and_leads_to_the_next()
    {
        Begin(moves: 5, goal: "3", "rgrrb", "ybyby", "bybyb");
        Swipe(0, 0, 1, 0);
        StepUntil(() => FSM_Match3.FSM.IsInState("Rewards"), frames: 2000);
        StepUntil(() => !Panels.PanelsAnimating);
        Frames(120);
        Assert.InRange(Level.RewardedCoins, 51, 200);       // the level's own 50, and a bonus for the moves that were left
        Assert.Equal((4, Level.RewardedCoins.ToString()), (Level.TurnsToSpare, Find("Coins").GetComponentInChildren<Label>()!.Text));
        ClickObject("Next");
        StepUntilPlaying();
        Assert.Equal((2, 5, "RGRRB"), (Level.CurrentLevelIndex, Rules.TurnsRemaining, RowOf(0)));
        Assert.Equal(Level.NewCoins.ToString(), Find("Coins").GetComponent<Label>()!.Text);
    }

    [Fact]
    public void A_lost_level_can_be_tried_again_or_left()
    {
        Begin(moves: 1, goal: "9", "rgrrb", "ybyby", "bybyb");
        Swipe(0, 0, 1, 0);
        StepUntil(() => Panels.PanelIsActive(UIPanelIds.EORLose));
        StepUntil(() => !Panels.PanelsAnimating);
        Assert.Equal("6", Find("Count").GetComponent<Label>()!.Text);
        ClickObject("Again");
        StepUntilPlaying();
        Assert.Equal((1, 1, "RGRRB"), (Level.CurrentLevelIndex, Rules.TurnsRemaining, RowOf(0)));
    }

    [Fact]
    public void Leaving_a_level_is_asked_first()
    {
        Begin(moves: 5, goal: "9", "rgrrb", "ybyby", "bybyb");
        EngineObject.Destroy(Scenes.FindAll<Match3TestLevel>().Single().Object);
        Press(Key.Escape);
        Assert.True(Panels.PanelIsActive(UIPanelIds.ExitMatch3));
        StepUntil(() => !Panels.PanelsAnimating);
        Press(Key.Escape);
        StepUntil(() => !Panels.PanelsAnimating);
        Assert.Equal((false, true), (Panels.PanelIsActive(UIPanelIds.ExitMatch3), Level.IsPlayingLevel));
        ClickObject("Leave");
        StepUntil(() => !Panels.PanelsAnimating);
        ClickObject("Give up");
        StepUntil(() => !Panels.PanelsAnimating);
        Assert.Equal((true, null), (GameFSM.FSM.IsInState("Splash"), Level.BoardUI));
        Assert.False(Panels.PanelIsActive(UIPanelIds.Match3));
        ClickObject("Play");
        StepUntilPlaying();
        Assert.Equal(1, Level.CurrentLevelIndex);
    }

    [Theory]
    [InlineData(1440, 9, 1)]
    [InlineData(1440, 12, 0.75f)]
    [InlineData(1920, 9, 1)]
    [InlineData(1920, 12, 1)]
    [InlineData(2520, 12, 1)]
    public void The_columns_fit_beside_the_board_in_every_window(int width, int columns, float size)
    {
        string row = new('*', columns);
        Begin(moves: 5, goal: "9", [.. Enumerable.Repeat(row, 9)]);
        Screen.Resize(width, 1080);
        Frames(2);
        const float frame = 24 / 108f;
        float board = Camera.Main!.WorldToScreen(Board.BoardToWorldPosition(Int2.Zero) - new Vector3(0.5f + frame, 0, 0)).X;
        var corners = new Vector3[4];
        Find("Left").Rect!.GetWorldCorners(corners);
        var (left, right) = (Panels.UICamera!.WorldToScreen(corners[0]).X, Panels.UICamera.WorldToScreen(corners[2]).X);
        Assert.True(left >= 10 && right <= board - 10, $"The column reaches from {left} to {right}, the board begins at {board}.");
        Assert.Equal(left, board - right, 1f);
        Assert.Equal(size, Find("Left").Transform.LocalScale.X, 0.01f);
        Find("Leave").Rect!.GetWorldCorners(corners);
        float scale = Find("Left").GetComponentInParent<Canvas>()!.ScaleFactor;
        Assert.Equal(96, (Panels.UICamera.WorldToScreen(corners[2]) - Panels.UICamera.WorldToScreen(corners[0])).X / scale, 1f);
    }
}
