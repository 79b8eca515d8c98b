namespace Veyra.Tests.Match3;

public class BombCreationTests
{
    readonly TextBoard text = new();

    public BombCreationTests()
    {
        foreach (char letter in "HLVAR") text.With(letter, TextBoard.Plain(letter.ToString(), kind => kind.canFall = false));
        text.Gems.canFall = false;
        text.Gems.homingBombFactory = text['H'];
        text.Gems.largeBombFactory = text['L'];
        text.Gems.verticalRowBombFactory = text['V'];
        text.Gems.horizontalRowBombFactory = text['A'];
        text.Gems.rainbowBombFactory = text['R'];
    }

    [Theory]
    [InlineData("rrr", "...")]
    [InlineData("rrrr", "..V.")]
    [InlineData("r/r/r/r", "././A/.")]
    [InlineData("rrrrr", "..R..")]
    [InlineData("rr/rr", "../H.")]
    [InlineData("rrr/rgb/rbg", "L../.gb/.bg")]
    [InlineData("rrr/rrg", ".H./..g")]
    [InlineData("rrrrr/rgbgb/rbgbg", "R..../.gbgb/.bgbg")]
    public void The_shape_of_a_match_determines_which_bomb_it_creates(string rows, string after)
    {
        var board = text.Build(rows.Replace('/', '\n'));
        board.Tick();
        board.Tick();
        Assert.Equal(after, text.Write(board).Replace('\n', '/'));
    }

    [Fact]
    public void A_match_creates_no_bomb_if_its_factory_is_missing()
    {
        text.Gems.rainbowBombFactory = null;
        var board = text.Build("rrrrr");
        board.TickUntilRest(false, 20);
        Assert.Equal(".....", text.Write(board));
    }
}
