using Veyra.Tests.Match3;

namespace Veyra.Tests.Sound;

public sealed class LevelSoundTests : LevelOnScreen
{
    [Fact]
    public void A_move_plays_its_swap_match_and_landing_sounds()
    {
        var heard = new List<string>();
        Audio.Played += heard.Add;
        Show("gbyb", "rgbg", "yrry", "bgyb");
        Assert.Equal("Music_Level", Audio.Music);
        heard.Clear();
        Swipe(0, 1, 0, 2);
        StepUntilRest();
        Assert.Equal(["TileDrag", "Match1", "TileLand"], heard.Distinct());
    }
}
