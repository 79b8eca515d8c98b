using Veyra.Match3;

namespace Veyra.Tests.Match3.Bombs;

public class BombDamageTests
{
    readonly BombBoard bombs = new();

    [Theory]
    // Large: two squares around, but what stops damage shields the squares behind it.
    [InlineData("rgbyrgb/gbyrgby/byrgbyr/yrglygb/rgbyrgb/gbyrgby/byrgbyr", "rgbyrgb/gby*gby/by***yr/y*****b/rg***gb/gby*gby/byrgbyr")]
    [InlineData("rgbyr/gbXrg/byl2r/yrgbg/rgbyg", "rgbyr/g*!*g/***!*/y***g/rg*yg")]
    // Rockets: the whole row or column, over holes, until something stops them.
    [InlineData("rgbyr/r2-gb/bygbr", "rgbyr/*!***/bygbr")]
    [InlineData("grX-b#2", "gr!**#!")]
    [InlineData("r/g/|/X/b", "*/*/*/!/b")]
    // Without a partner a rainbow bomb takes the most common colour, and hits special pieces beside it once.
    [InlineData("rgr/g@r/b2r", "*g*/g**/b!*")]
    // A bomb in the way goes off too.
    [InlineData("r-|/gby/rgl", "***/g**/***")]
    public void Each_bomb_hits_the_squares_of_its_pattern(string rows, string after)
    {
        var board = bombs.Build(rows);
        bombs.Explode(board, board.AllTiles.OfType<Bomb_Tile>().First().Position);
        Assert.Equal(after, bombs.Show(board));
        board.TickUntilRest(false, 50);
        Assert.True(board.AtRest);
    }

    [Theory]
    [InlineData("gggbr@gbg", 4, "gggb**gbg")]
    [InlineData("gggb2@gbg", 4, "***b!**b*")]
    public void A_rainbow_bomb_clears_the_colour_it_is_swapped_with(string rows, int other, string after)
    {
        var board = bombs.Build(rows);
        bombs.Explode(board, new(5, 0), new(other, 0));
        Assert.Equal(after, bombs.Show(board));
    }

    [Theory]
    [InlineData("rgb-ybr", ".c.....", "cc.....")]
    [InlineData("r#b-ybr", "..c....", "..c....")]
    [InlineData("rgb-ybr", "...c...", "ccccccc")]
    [InlineData("rgb/ylb/ryg", ".../.c./...", "ccc/ccc/ccc")]
    public void Bombs_carry_spreading_cells_to_the_squares_they_hit(string rows, string layer, string after)
    {
        var board = bombs.Build(rows, layer);
        bombs.Explode(board, board.AllTiles.OfType<Bomb_Tile>().First().Position);
        Assert.Equal(after, BombBoard.ShowSpread(board));
    }

    [Fact]
    public void A_large_bomb_outside_the_active_section_is_still_removed()
    {
        var board = bombs.Build(new string('r', 13) + "lrr", sections: [new(new(-1, 0)), new(new(12, 0))]);
        bombs.Explode(board, new(13, 0));
        board.TickUntilRest(false, 50);
        Assert.True(board.AtRest);
        Assert.Null(board.Tiles[13, 0]);
    }

    [Fact]
    public void An_error_during_a_rainbow_bomb_releases_all_the_gems_it_held()
    {
        var touchy = SettingsAsset.Create<Touchy_TileArchetype>("Touchy");
        var factory = SettingsAsset.Create<Standard_TileFactory>("Touchy");
        factory.TileArchetype = touchy;
        bombs.Text.With('E', factory);
        var board = bombs.Build("rErgr@");
        bombs.Explode(board, new(5, 0));
        Assert.All(board.AllTiles.OfType<StandardColour_Tile>(), gem => Assert.True(gem is { Frozen: false, Invincible: false }));
        Assert.True(!board.RainbowBombActive && board.Spawning.SpawningEnabled);
        board.TickUntilRest(false, 50);
        Assert.True(board.AtRest);
    }

    sealed class Touchy_TileArchetype : TileArchetype<Tile>
    {
        protected override void OnTileDamaged(Tile tile, int amount, BoardState boardState) =>
            throw new InvalidOperationException("Don't touch me.");
    }
}
