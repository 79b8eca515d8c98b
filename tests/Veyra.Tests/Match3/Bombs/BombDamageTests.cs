using Veyra.Match3;

namespace Veyra.Tests.Match3.Bombs;

public class BombDamageTests
{
    readonly BombBoard bombs = new();

    [Theory]
    // Large: radius 2, and what stops damage shields the squares behind it but is hit itself.
    [InlineData("rgbyrgb/gbyrgby/byrgbyr/yrglygb/rgbyrgb/gbyrgby/byrgbyr", "rgbyrgb/gby*gby/by***yr/y*****b/rg***gb/gby*gby/byrgbyr")]
    [InlineData("rgbyr/gbXrg/byl2r/yrgbg/rgbyg", "rgbyr/g*!*g/***!*/y***g/rg*yg")]
    // Rockets: the whole row or column, over holes, until something stops them.
    [InlineData("rgbyr/r2-gb/bygbr", "rgbyr/*!***/bygbr")]
    [InlineData("grX-b#2", "gr!**#!")]
    [InlineData("r/g/|/X/b", "*/*/*/!/b")]
    // A bomb in the way goes off too.
    [InlineData("r-|/gby/rgl", "***/g**/***")]
    public void ABombHitsItsPattern(string rows, string after)
    {
        var board = bombs.Build(rows);
        bombs.Explode(board, board.AllTiles.OfType<Bomb_Tile>().First().Position);
        Assert.Equal(after, bombs.Show(board));
    }
}
