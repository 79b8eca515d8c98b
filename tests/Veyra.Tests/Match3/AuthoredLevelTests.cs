using System.Text;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class AuthoredLevelTests
{
    /// <summary>Every level of the game and a demonstration of every piece.</summary>
    [Fact]
    public async Task TheSameLevelSeedAndMovesGiveTheSameBoards()
    {
        _ = GameContent.Folder;
        var demonstrations = await ContentCatalogue.FindLocationsAsync(LevelCheck.DemonstrationLabel, typeof(Match3Level));
        var all = (await ContentCatalogue.FindLocationsAsync(LevelCheck.Label, typeof(Match3Level))).Concat(demonstrations);
        string[] levels = [.. all.Select(location => location.PrimaryKey)];
        var first = new string[levels.Length];
        var second = new string[levels.Length];
        Parallel.For(0, levels.Length, i => first[i] = Play(levels[i]));
        // On other threads, with other objects in memory.
        Parallel.For(0, levels.Length, i => second[^(i + 1)] = Play(levels[^(i + 1)]));
        Assert.Equal(first, second);
    }

    [Fact]
    public void ALevelThatCannotBeWonIsLost()
    {
        var level = GameContent.Load<Match3Level>("level_1").Clone();
        level.TurnCount = 1;
        Assert.Empty(LevelTrials.Run(level, 2).CompletedTurnSamples);
    }

    /// <summary>The boards after each of some moves, as fingerprints.</summary>
    static string Play(string name)
    {
        const uint Seed = 3;
        Chance.Seed((int)Seed);
        var level = ContentCatalogue.Load<Match3Level>(name);
        var controller = new BoardController(level, new HiddenBoardView(), Seed);
        var search = new Match3AI(controller);
        var boards = new StringBuilder(name);
        for (int move = 0; move < 12; move++)
        {
            if (search.GetPossibleMove(AIMoveSearchType.Random) is { } found) Match3AI.PerformAIMove(controller, found, 1000);
            else controller.BoardState.Moves.ShuffleUntilPossibleMove();
            boards.Append($" {controller.BoardState.LayoutHashCode:X8}");
        }
        ContentCatalogue.Release(level);
        return boards.Append($" {controller.BoardState.Random.State} {controller.GoalPiecesRemaining}").ToString();
    }
}
