using Veyra.Match3;

namespace Veyra.Tests.Match3.Bombs;

public class Bomb_TileTests
{
    readonly BombBoard bombs = new();

    [Theory]
    [InlineData("@r", true)]
    [InlineData("@h", true)]
    [InlineData("@2", false)]
    [InlineData("@w", false)]
    [InlineData("h2", true)]
    [InlineData("hF", false)]
    public void A_bomb_can_be_swapped_only_with_pieces_that_suit_its_type(string pair, bool expected)
    {
        var wildcard = SettingsAsset.Create<StandardColour_TileFactory>("Wildcard");
        wildcard.TileArchetype = bombs.Text.Gems;
        wildcard.colour = TileColour.Wildcard;
        bombs.Text.With('w', wildcard).With('F', TextBoard.Plain("Fixed", kind => kind.swapType = TileSwapType.Fixed));
        var board = bombs.Build(pair);
        var bomb = board.Tiles[0, 0]!;
        Assert.Equal(expected, bombs.Bombs.CanSwap(board, bomb, board.Tiles[1, 0]));
        Assert.Equal(pair[0] != '@', bombs.Bombs.CanTap(bomb));
        bomb.Frozen = true;
        Assert.False(bombs.Bombs.CanSwap(board, bomb, board.Tiles[1, 0]) || bombs.Bombs.CanTap(bomb));
    }

    [Fact]
    public void The_code_of_a_bomb_shows_its_type_and_its_hash_whether_it_has_exploded()
    {
        var board = bombs.Build("hl-|@");
        Assert.Equal(["ho", "l", "h", "v", "r"], board.AllTiles.Select(tile => tile.TileArchetype.GetItemCode(tile)));
        var bomb = (Bomb_Tile)board.Tiles[1, 0]!;
        int before = bomb.LayoutHash;
        bomb.Exploded = true;
        Assert.Equal(before + 1, bomb.LayoutHash);
    }

    [Fact]
    public void A_bomb_goes_off_once()
    {
        var board = bombs.Build("r-2");
        int exploded = 0;
        board.BombExploded += _ => exploded++;
        var bomb = board.Tiles[1, 0]!;
        bombs.Bombs.OnTapped(bomb, board);
        bombs.Bombs.OnTapped(bomb, board);
        Assert.Equal((1, "**!"), (exploded, bombs.Show(board)));
    }

    [Fact]
    public void The_gem_settings_assign_the_right_bomb_to_each_match_shape()
    {
        var gems = GameContent.Load<StandardColour_TileArchetype>("settings/match3/gems/Gem");
        Assert.Equal([BombType.Homing, BombType.Large, BombType.VerticalRow, BombType.HorizontalRow, BombType.Rainbow],
            new[] { gems.homingBombFactory, gems.largeBombFactory, gems.verticalRowBombFactory, gems.horizontalRowBombFactory,
                gems.rainbowBombFactory }
                .Select(factory => ((Bomb_Factory)factory!).bombType));
        Assert.NotNull(((Bomb_TileArchetype)gems.homingBombFactory!.TileArchetype).bombTileFactories.RainbowBombFactory);
    }
}
