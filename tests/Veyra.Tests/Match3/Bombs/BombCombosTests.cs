using Veyra.Match3;

namespace Veyra.Tests.Match3.Bombs;

public class BombCombosTests
{
    readonly BombBoard bombs = new();

    /// <summary>
    /// On a field of pieces that take two hits: "!" took one, "*" is gone. Homing bombs target the T, rainbow bombs the r.
    /// </summary>
    [Theory]
    [InlineData("hh", "2222222/2r222r2/22*2222/2***222/22*2222/22222**/22222*2")]
    [InlineData("h-", "2222222/2r222r2/22!2222/2!**222/22!2222/!!!!!**/22222T2")]
    [InlineData("|h", "22222!2/2r222*2/22!22!2/2!**2!2/22!22!2/22222*T/22222*2")]
    [InlineData("-|", "22!2222/2r!22r2/22!2222/!!**!!!/22!2222/22!22TT/22!22T2")]
    [InlineData("ll", "22!2222/!*!!!r2/!!!!!22/!!**!!2/!!!!!22/!!!!!TT/22!22T2")]
    [InlineData("lh", "2222222/2r222r2/22!2222/2!**2!2/22!2!!!/222!!**/2222!*!")]
    [InlineData("|l", "2!!!222/2*!!2r2/!***!!!/!!**!!!/!***!!!/2!!!2TT/2!!!2T2")]
    [InlineData("@h", "2!222!2/!*!2!*!/2!!!2!2/2!**!22/22!!222/22222*T/22222*2")]
    [InlineData("-@", "2222222/*******/22!!222/2!**!22/22!!222/22222TT/22222T2")]
    [InlineData("@l", "!!!2!!!/!*!*!*!/!!*!!!!/2***!!2/22!!222/22222TT/22222T2")]
    [InlineData("@@", "!!!!!!!/!*!!!*!/!!!!!!!/!!**!!!/!!!!!!!/!!!!!**/!!!!!*!")]
    public void Each_pair_of_bombs_has_its_own_combined_effect(string pair, string after)
    {
        var board = bombs.Build($"2222222/2r222r2/2222222/22{pair}222/2222222/22222TT/22222T2", goals: [bombs.GoalOf('T', 3)]);
        bombs.Explode(board, new(2, 3), new(3, 3));
        Assert.Equal(after, bombs.Show(board));
        board.TickUntilRest(false, 50);
        Assert.True(board.AtRest && !board.RainbowBombActive && board.Spawning.SpawningEnabled);
    }

    [Fact]
    public void A_bomb_combination_is_the_same_whichever_bomb_is_moved()
    {
        var board = bombs.Build("h-|l@");
        Bomb_Tile[] all = [.. board.AllTiles.Cast<Bomb_Tile>()];
        foreach (var first in all)
            foreach (var second in all)
                Assert.Equal(BombCombos.GetComboType(first, second), BombCombos.GetComboType(second, first));
    }

    [Fact]
    public void A_rainbow_combination_is_used_up_without_effect_while_another_is_active()
    {
        var board = bombs.Build("r@@r");
        board.RainbowBombActive = true;
        bombs.Explode(board, new(1, 0), new(2, 0));
        Assert.Equal("r**r", bombs.Show(board));
        Assert.True(board.RainbowBombActive);
    }

    [Fact]
    public void A_rainbow_combination_does_not_turn_matched_gems_into_bombs()
    {
        var board = bombs.Build("rr@hr");
        var matched = board.Tiles[0, 0]!;
        matched.State = TileState.Matched;
        List<Tile> cleared = [];
        board.TileDestroyed += cleared.Add;
        bombs.Explode(board, new(2, 0), new(3, 0));
        board.TickUntilRest(false, 50);
        Assert.Contains(matched, cleared);
    }

    [Fact]
    public void A_failed_rainbow_combination_releases_all_the_gems_it_held()
    {
        bombs.Bombs.bombTileFactories.LargeBombFactory = null;
        var board = bombs.Build("rr@lr");
        bombs.Explode(board, new(2, 0), new(3, 0));
        Assert.Equal("rr**r", bombs.Show(board));
        Assert.All(board.AllTiles.OfType<StandardColour_Tile>(),
            gem => Assert.True(gem is { Frozen: false, Invincible: false, State: TileState.AtRest }));
        Assert.False(board.RainbowBombActive);
    }
}
