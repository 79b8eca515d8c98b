using Veyra.Match3;

namespace Veyra.Tests.Match3;

public sealed class BoosterButtonTests : LevelOnScreen
{
    /// <summary>Each leaves its slot, does its work on the tapped square or from there, and is back at the end.</summary>
    [Theory]
    [InlineData("Stapler", 1)]
    [InlineData("Spiral bomb", 25)]
    [InlineData("Paint", 3)]                // seven green gems turn blue beside eight others
    public void A_tool_is_armed_and_then_applied_to_a_square(string slot, int leastDestroyed)
    {
        Show(new DrawnLevel { board = ["gbybg", "rgbgy", "yrryb", "bgybg", "gbybr"], TurnCount = 10, goals = new() { ["y"] = "90" } });
        int gone = 0;
        Rules.BoardState.TileDestroyed += _ => gone++;
        var button = Scenes.FindAll<LevelBoosterButton>().Single(b => b.Name == slot);
        InputFeed.MovePointer(Camera.Main!.WorldToScreen(button.Transform.Position));
        Frames(2);
        InputFeed.PressPointer();
        Frames(3);
        InputFeed.ReleasePointer();
        Frames(10);
        Assert.Equal(0, gone);
        Tap(2, 2);
        Frames(300);
        StepUntilRest();
        Assert.InRange(gone, leastDestroyed, int.MaxValue);
        Assert.Equal(10, Rules.TurnsRemaining);
        Assert.InRange(button.Transform.Find("Prop")!.Object.Rect!.AnchoredPosition.Length(), 0, 5);
        Assert.DoesNotContain(Log, line => line.Kind != LogKind.Info);
    }
}
