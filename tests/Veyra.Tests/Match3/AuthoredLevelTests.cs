using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class AuthoredLevelTests
{
    public static TheoryData<string> Levels => [.. Directory.GetFiles(Path.Combine(GameContent.Folder, "levels"), "*.json").Select(file => Path.GetFileNameWithoutExtension(file)).Order()];

    [Theory, MemberData(nameof(Levels))]
    public void ALevelStartsAtRestAndCanBePlayedToItsEnd(string name)
    {
        var level = GameContent.Load<Match3Level>($"levels/{name}");
        Assert.Null(level.GoalValidationGetLongErrorString());
        Assert.Null(level.ParameterValidationGetLongErrorString());
        Assert.Null(level.SpawnerValidationGetLongErrorString());
        int won = 0;
        for (uint seed = 1; seed <= 5; seed++)
            if (Play(new BoardController(level, new HiddenBoardView(), seed)) == Match3GameState.GameWon) won++;
        Assert.True(won > 0, $"{name} was never won.");
    }

    static Match3GameState Play(BoardController controller)
    {
        Assert.True(controller.BoardState.AtRest);
        while (controller.GameState == Match3GameState.InProgress)
        {
            var swap = Swaps(controller.BoardState).FirstOrDefault(controller.SwapResultsInMatch);
            if (swap is null) Assert.True(controller.BoardState.Moves.ShuffleUntilPossibleMove());
            else Assert.True(controller.SwapTiles(swap));
            for (int tick = 0; tick < 500 && !controller.BoardState.AtRest; tick++) controller.UpdateBoard();
            Assert.True(controller.BoardState.AtRest);
        }
        return controller.GameState;
    }

    static IEnumerable<TileSwap> Swaps(BoardState board)
    {
        foreach (var tile in board.AllTiles.ToArray())
            foreach (var step in new Int2[] { new(1, 0), new(0, 1) })
                if (board.Tiles.Contains(tile.Position + step) && board.Tiles[tile.Position + step] is { } other) yield return new TileSwap(tile, other);
    }
}
