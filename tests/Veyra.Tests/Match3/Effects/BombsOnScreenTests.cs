using Veyra.Match3;

namespace Veyra.Tests.Match3.Effects;

public sealed class BombsOnScreenTests : EffectsOnScreen
{
    [Theory]
    [InlineData("h")]
    [InlineData("l")]
    [InlineData("-")]
    [InlineData("|")]
    [InlineData("@r")]
    [InlineData("hh")]
    [InlineData("h-")]
    [InlineData("|h")]
    [InlineData("-|")]
    [InlineData("ll")]
    [InlineData("lh")]
    [InlineData("l-")]
    [InlineData("@h")]
    [InlineData("@|")]
    [InlineData("@l")]
    [InlineData("@@")]
    public void Every_bomb_and_combination_finishes_its_animation_and_leaves_no_effects(string bombs)
    {
        ShowWith(bombs);
        Tile[] before = [.. Rules.BoardState.AllTiles];
        var bomb = Rules.BoardState.Tiles[2, 3]!;
        if (bombs.Length == 1) Tap(2, 3);
        else Swipe(2, 3, 3, 3);
        Frames(30);
        StepUntil(() => Rules.BoardState.AtRest, 1500, 1 / 60f);
        Assert.True(bomb.Removed && before.Count(tile => tile.Removed) > 4);
        StepUntil(() => !LiveEffects.Any(), 240, 1 / 60f);
        Assert.Equal(Goals.Reserved, Goals.Counted);
        Assert.Empty(Faults);
    }

    [Theory]
    [InlineData("@")]
    [InlineData("l")]
    public void A_bomb_removed_without_an_explosion_also_disappears_from_the_screen(string bomb)
    {
        ShowWith(bomb);
        var tile = (Bomb_Tile)Rules.BoardState.Tiles[2, 3]!;
        tile.Exploded = tile.Frozen = true;
        tile.DestroyTile(Rules.BoardState);
        Board.ForceNextTick();
        StepUntil(() => Board.GetTileViewData(tile, false) is null, 60, 1 / 60f);
        Assert.Empty(Faults);
    }

    [Fact]
    public void Ending_a_level_during_any_bomb_effect_removes_the_effect()
    {
        foreach (var bombs in (string[])["hh", "@r", "-|", "lh"])
            for (int frames = 5; frames < 130; frames += 31)
            {
                ShowWith(bombs);
                Swipe(2, 3, 3, 3);
                Frames(frames);
                Level.EndLevel();
                Frames(30);
                Assert.Empty(LiveEffects);
                Assert.False(Effects.GoalFlyoutActive);
            }
        Assert.Empty(Faults);
    }
}
