using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class BoardMatchesTests
{
    readonly TextBoard text = new();

    [Fact]
    public void A_swapped_match_clears_at_once_and_a_falling_match_once_it_rests()
    {
        var board = text.Build("""
            #g##
            #r##
            broy
            rbgg
            """);
        var matches = new List<string>();
        board.Matches.OnMatch += match => matches.Add($"{match} streak {board.Matches.CurrentMatchStreak} in tick {board.TickCount}");
        Assert.True(board.Moves.SwapTiles(new(board.Tiles[0, 3]!, board.Tiles[1, 3]!), true));
        board.TickUntilRest(false, 60);
        Assert.Equal(["Red:(1,1),(1,2),(1,3) streak 1 in tick 0", "Green:(1,3),(2,3),(3,3) streak 2 in tick 4"], matches);
        Assert.Equal("#.##\n#.##\n....\nbboy", text.Write(board));
        Assert.Equal(0, board.Matches.CurrentMatchStreak);
    }

    [Fact]
    public void A_match_not_made_by_a_swap_waits_for_tiles_falling_beside_it()
    {
        var board = text.Build("###r\n###.\n###.\nrrr.");
        var sizes = new List<int>();
        board.Matches.OnMatch += match => sizes.Add(match.Tiles.Length);
        board.TickUntilRest(false, 60);
        Assert.Equal([4], sizes);
    }

    [Fact]
    public void Each_neighbour_of_a_match_is_notified_only_once()
    {
        var heard = new List<string>();
        var kind = SettingsAsset.Create<ListeningArchetype>("Listener");
        kind.Heard = heard;
        var factory = SettingsAsset.Create<Standard_TileFactory>("Listener");
        factory.TileArchetype = kind;
        var board = text.With('L', factory).Build("rLg\nrgb\nrrr");
        board.Tick();
        Assert.Equal(["L beside (0, 0)"], heard);
    }

    [Fact]
    public void An_invincible_tile_counts_in_a_match_but_stays_on_the_board()
    {
        var board = text.Build("rrr");
        board.Tiles[1, 0]!.Invincible = true;
        int matched = 0;
        board.Matches.TileMatched += (_, _) => matched++;
        board.Tick();
        board.Tick();
        Assert.Equal(3, matched);
        Assert.Equal(".r.", text.Write(board));
    }

    sealed class ListeningArchetype : TileArchetype<Tile>
    {
        public List<string> Heard = [];

        protected override void OnTileMatchedAdjacent(Tile tile, Tile matchedTile, TileMatch match, BoardState boardState) =>
            Heard.Add($"L beside {matchedTile.Position}");
    }
}
