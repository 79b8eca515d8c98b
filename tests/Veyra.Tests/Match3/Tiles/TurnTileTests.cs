using Veyra.Match3;

namespace Veyra.Tests.Match3.Tiles;

public class TurnTileTests
{
    readonly PieceBoard pieces = new();

    [Theory]
    [InlineData("Blue/3", 2, "T", 0)]
    [InlineData("Blue/3", 3, ".", -3)]
    [InlineData("Blue/4", 3, "T", 0)]
    public void A_turn_bomb_costs_turns_when_its_countdown_ends(string values, int turns, string after, int granted)
    {
        var board = pieces.With('T', values).Build("T", "T");
        int given = 0;
        board.OnTurnCountAltered += count => given += count;
        string shown = pieces.Settle(board);
        for (int i = 0; i < turns; i++) shown = pieces.EndTurn(board);
        Assert.Equal((after, granted, 0), (shown, given, PieceBoard.Collected(board)));
    }

    [Fact]
    public void A_turn_bomb_matches_gems_of_its_own_colour()
    {
        var board = pieces.With('T', "Blue/3").Build("bTb");
        board.OnTurnCountAltered += _ => Assert.Fail("It was matched in time.");
        Assert.Equal("...", pieces.EndTurn(board));
    }

    [Theory]
    [InlineData("true", 0, ".")]
    [InlineData("true", 1, "C")]
    [InlineData("true", 2, ".")]
    [InlineData("false", 0, "C")]
    [InlineData("false", 1, ".")]
    public void A_turn_case_breaks_only_while_it_is_open(string open, int turns, string after)
    {
        var board = pieces.With('C', open).Build("C");
        pieces.Settle(board);
        for (int i = 0; i < turns; i++) pieces.EndTurn(board);
        Assert.Equal(after, pieces.Hit(board, 0, 0));
    }

    [Fact]
    public void Homing_bombs_ignore_closed_turn_cases()
    {
        var board = pieces.With('C', "false", 'c').Build("Cc");
        Assert.Equal([0, 1], board.AllTiles.Select(tile => tile.TileArchetype.GetGoalDestroyPositions(tile, board)
            .Count(info => board.Tiles.Contains(info.position))).Order());
    }

    [Theory]
    [InlineData("turns/TurnBomb", 0, "red",
        "Could not parse 'red' to type TileColour for tile archetype 'TileArchetype_TurnBomb' parameter 0")]
    [InlineData("turns/TurnBomb", 1, "x", "Could not parse 'x' to type 'Int32' for tile archetype 'TileArchetype_TurnBomb' parameter 1")]
    [InlineData("turns/TurnCase", 0, "yes",
        "Could not parse 'yes' to type Boolean for tile archetype 'TileArchetype_TurnCase' parameter 0")]
    [InlineData("electric-walls/ElectricWall", 1, "true", "Invalid parameter ID '1' for factory 'ElectricWall'")]
    [InlineData("electric-walls/ElectricWall", 0, " TRUE ", null)]
    public void Invalid_possible_values_of_piece_parameters_are_reported(string address, int index, string value, string? fault)
    {
        var factory = (TileFactory)GameContent.Load<TileFactory>("settings/match3/" + address).Copy();
        factory.parameters =
            [.. Enumerable.Range(0, index + 1).Select(i => new FactoryParameterSetup { possibleValues = i == index ? [value] : [] })];
        Assert.Equal(fault, factory.ValidatePossibleParameters());
    }
}
