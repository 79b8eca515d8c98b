using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class AuthoredLevelTests
{
    [Fact]
    public void TheSameLevelAndSeedGiveTheSameGame()
    {
        var level = GameContent.Load<Match3Level>("level_1");
        var first = LevelTrials.Run(level, 3);
        var second = LevelTrials.Run(level, 3);
        Assert.NotEmpty(first.CompletedTurnSamples);
        Assert.Equal((first.TotalTilesDestroyed, first.TotalShuffles), (second.TotalTilesDestroyed, second.TotalShuffles));
        Assert.Equal(first.CompletedTurnSamples, second.CompletedTurnSamples);
    }

    [Fact]
    public void ALevelThatCannotBeWonIsLost()
    {
        var level = GameContent.Load<Match3Level>("level_1").Clone();
        level.TurnCount = 1;
        Assert.Empty(LevelTrials.Run(level, 2).CompletedTurnSamples);
    }
}
