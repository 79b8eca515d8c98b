using Veyra.Match3;

namespace Veyra.Tests.Match3.Views;

public sealed class LevelBackgroundsTests
{
    [Theory]
    [InlineData(1, Match3Level.Match3LevelDifficulty.normal, "office")]
    [InlineData(10, Match3Level.Match3LevelDifficulty.normal, "office")]
    [InlineData(11, Match3Level.Match3LevelDifficulty.normal, "cafe")]
    [InlineData(21, Match3Level.Match3LevelDifficulty.unset, "office")]
    [InlineData(11, Match3Level.Match3LevelDifficulty.hard, "courthouse")]
    public void The_background_changes_every_ten_levels_and_is_the_courthouse_for_hard_ones(
        int level, Match3Level.Match3LevelDifficulty difficulty, string place) =>
        Assert.Same(GameContent.Load<Sprite>($"art/board/background-{place}"),
            GameContent.Load<ViewLibrary>("settings/match3/view-library").GetBackground(level, difficulty));
}
