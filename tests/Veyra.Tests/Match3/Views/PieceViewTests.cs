using System.Numerics;
using Larkspur.Events;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.Tests.Match3.Views;

/// <summary>How the board shows each kind of piece, and that every animation ends.</summary>
public sealed class PieceViewTests : LevelOnScreen
{
    static readonly string[] allTiles = ["1r2b3rV", "$gKrLbL", "JbZgCr&", "TrNqFbA", "rbgRbgr", "..rwDbg", "Q.rbgrb"];

    /// <summary>Everything is hit at once until nothing is left.</summary>
    [Fact]
    public void The_board_on_screen_comes_to_rest_whatever_happens_to_its_pieces()
    {
        ShowPieces(allTiles, ["kmtiIff", ".c.d.s.", ".......", ".......", "cccddcc", "ccccccc", "..ccccc"],
            [".......", ".......", ".......", ".......", ".......", "x.n....", "...X.+."], refills: true);
        for (int round = 0; round < 6; round++)
        {
            foreach (var tile in Rules.BoardState.AllTiles.Where(t => t is not StandardColour_Tile and not Bomb_Tile).ToList())
            {
                tile.TileArchetype.OnTurn(tile, Rules.BoardState);
                tile.Damage(1, Rules.BoardState);
            }
            foreach (var cell in Rules.BoardState.AllCells.Where(c => c.Position.Z > 0 && c.CellArchetype.TakesDamage).ToList())
                cell.Damage(1, Rules.BoardState);
            Board.ForceNextTick();
            StepUntil(() => Rules.BoardState.AtRest && !Rules.BoardState.AllTiles.Any(t => t.Animating), 1500, 1 / 60f);
        }
        Assert.Empty(Log.Where(line => line.Kind is LogKind.Error or LogKind.Exception or LogKind.Warning).Select(line => line.Message));
        Level.EndLevel();
        Frames(5);
        Assert.Empty(Log.Where(line => line.Kind is LogKind.Error or LogKind.Exception).Select(line => line.Message));
    }

    [Fact]
    public void Pieces_at_rest_allocate_nothing()
    {
        ShowPieces(["1r2b3rV", "$gKrLbL", "JbZgCr&", "TrNqFbA", "gbgRbgr", "..rwDbg", "Q.rbgrb"],
            ["kmtiIff", ">>v.s.c", ".......", ".......", ".......", ".......", "......."]);
        Frames(150);        // until those that just moved have come to rest
        long before = GC.GetAllocatedBytesForCurrentThread();
        Frames(60);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void A_turn_bomb_counts_down_and_then_flies_to_the_move_counter()
    {
        ShowPieces(["Tbgrb", "brbgr", "gbrbg"], values: new() { ["T"] = "Green/3" });
        var bomb = (TurnBomb_Tile)Rules.BoardState.Tiles[0, 0]!;
        var shown = ((SceneObject_TileViewData)Board.GetTileViewData(bomb, false)!).SceneObject!;
        var number = shown.GetComponentInChildren<Label>()!;
        for (int turns = 2; turns > 0; turns--)
        {
            Turn(bomb);
            StepUntil(() => number.Text == $"{turns}", 60, 1 / 60f);
            StepUntilRest();
        }
        Turn(bomb);
        var piece = shown.Transform.GetChild(0);
        StepUntil(() => Vector2.Distance(Flat(piece.Position), Board.GoalUI!.GetTurnTargetPosition()) < 0.01f, 300, 1 / 60f);
        Assert.False(bomb.Removed);
        StepUntil(() => bomb.Removed, 120, 1 / 60f);
        Frames(2);
        Assert.False(shown.ActiveSelf);
    }

    [Fact]
    public void A_wildcard_takes_on_its_colour_before_it_matches()
    {
        ShowPieces(["rwgrb", "brbgr", "rbrrb"]);
        var wildcard = Rules.BoardState.Tiles[1, 0]!;
        var picture = ((SceneObject_TileViewData)Board.GetTileViewData(wildcard, false)!)
            .SceneObject!.GetComponentInChildren<SpriteRenderer>()!;
        var blue = GameContent.Load<Sprite>("art/gems/blue");
        Assert.NotEqual(blue, picture.Sprite);
        Swipe(1, 0, 1, 1);
        StepUntil(() => picture.Sprite == blue, 60, 1 / 60f);
        Assert.Equal(TileState.AtRest, wildcard.State);
        StepUntilRest();
        Assert.True(wildcard.Removed);
    }

    /// <summary>A level may be left while something peels, flies or waits.</summary>
    [Fact]
    public void Ending_a_level_while_pieces_are_being_collected_leaves_nothing_behind()
    {
        ShowPieces(["rbgrb", "bgrbg", "grbgr"], ["cc...", "cc...", "k.t.i"], [".....", "X....", "....."]);
        foreach (var cell in Rules.BoardState.AllCells.Where(c => c.Position.Z > 0).ToList()) cell.Damage(1, Rules.BoardState);
        Board.ForceNextTick();
        Frames(12);
        Level.EndLevel();
        Frames(60);
        Assert.Empty(Log.Where(line => line.Kind is LogKind.Error or LogKind.Exception).Select(line => line.Message));
        Assert.DoesNotContain(Scenes.Loaded.SelectMany(scene => scene.Roots), root => root.Name is "Dossier" or "Sprite Cell View");
    }

    [Fact]
    public void A_lock_shows_its_layers_and_fires_an_event_when_one_breaks()
    {
        ShowPieces(["rbgrb", "bgrbg", "grbgr"], ["km...", ".....", "....."]);
        int damaged = 0;
        EventManager.Listen<LockDamagedEvent>((_, _) => damaged++);
        Assert.Equal([false, true], new[] { SecondLayerOf(0).Enabled, SecondLayerOf(1).Enabled });
        LockAt(1).Damage(1, Rules.BoardState);
        LockAt(0).Damage(1, Rules.BoardState);
        StepUntil(() => !LockAt(1).Animating && Rules.BoardState.Cells.At(new Int2(0, 0))
            .ToArray().All(c => c is not Lock_Cell), 120, 1 / 60f);
        Assert.Equal(1, damaged);
        Assert.Equal(0, SecondLayerOf(1).Color.a);

        static Cell LockAt(int x) => Rules.BoardState.Cells.At(new Int2(x, 0)).ToArray().First(c => c is Lock_Cell)!;
        static SpriteRenderer SecondLayerOf(int x) =>
            ((SceneObject_CellViewData)Board.GetCellViewData(LockAt(x))!).SceneObject!.Transform.GetChild(0)
                .GetChild(1).Object.GetComponent<SpriteRenderer>()!;
    }

    /// <summary>A section ends, and its goals with it, while its last lock still opens.</summary>
    [Fact]
    public void The_last_lock_counts_even_if_its_section_ends_while_it_opens()
    {
        Show(new DrawnLevel { board = ["rbgrb", "bgrbg", "grbgr"], layers = [["k....", ".....", "....."]], refills = false,
            goals = new() { ["k"] = "all" } });
        Rules.BoardState.Cells.At(Int2.Zero).ToArray().First(c => c is Lock_Cell)!.Damage(1, Rules.BoardState);
        Board.ForceNextTick();
        StepUntil(() => Rules.GoalDistance == 0, 10, 1 / 60f);
        Rules.Goals[0].Enabled = false;
        StepUntil(() => Board.GoalUI!.AllGoalsShownCompleted, 300, 1 / 60f);
    }

    /// <summary>A ring of belts: its corners rotate the only picture of a bend to match where the belt comes from.</summary>
    [Theory]
    [InlineData(">>v", "^.v", "^<<", 2, 0, 270, false)]
    [InlineData(">>v", "^.v", "^<<", 0, 0, 0, false)]
    [InlineData("v<<", "v.^", ">>^", 0, 0, 90, true)]
    [InlineData("v<<", "v.^", ">>^", 2, 0, 0, true)]
    [InlineData("v<<", "v.^", ">>^", 0, 2, 180, true)]
    [InlineData(">>v", "^.v", "^<<", 1, 0, 0, false)]
    public void The_corners_of_a_conveyor_belt_bend_in_the_right_direction(
        string upper, string middle, string lower, int x, int y, float rotation, bool isMirrored)
    {
        ShowPieces(["rbg", "bgr", "grb"], [upper, middle, lower]);
        var belt = Rules.BoardState.Cells.At(new Int2(x, y)).ToArray().First(c => c is ConveyorBelt_Cell)!;
        var picture = ((SpriteRenderer_CellViewData)Board.GetCellViewData(belt)!).SpriteRenderer!;
        Assert.Equal((rotation, isMirrored), (MathF.Round(picture.Transform.LocalRotation + 360) % 360, picture.FlipX));
    }

    static void Turn(Tile tile)
    {
        tile.TileArchetype.OnTurn(tile, Rules.BoardState);
        Board.ForceNextTick();
    }

    static Vector2 Flat(Vector3 at) => new(at.X, at.Y);

    void ShowPieces(
        string[] board, string[]? over = null, string[]? below = null, Dictionary<string, string>? values = null, bool refills = false)
    {
        var level = new DrawnLevel { board = [.. board], refills = refills, TurnCount = 10, goals = new() { ["y"] = "50" } };
        if (over != null) level.layers.Add([.. over]);
        if (below != null) level.layers.Add([.. below]);
        if (values != null) level.values = values;
        Show(level);
    }
}
