using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Events;
using Veyra.Match3;
using Veyra.Tests.Match3.Bombs;

namespace Veyra.Tests.Match3.Boosters;

public sealed class BoosterTests : GameTest
{
    const string Moves = """
        <Animator start="Rest">
          <Bool name="ready" /> <Bool name="armed" /> <Bool name="exploded" /> <Bool name="drawing" />
          <State name="Rest" /> <State name="Idle" /> <State name="Unactivated" /> <State name="Ready" /> <State name="Draws" />
          <Any> <Go to="Draws" when="drawing" /> <Go to="Ready" when="ready and not drawing" /> </Any>
        </Animator>
        """;

    readonly string folder = Directory.CreateTempSubdirectory("boosters-").FullName;
    readonly BombBoard pieces = new();
    readonly List<string> events = [];
    readonly CancellationTokenSource level = new();
    readonly SceneObject prop;
    readonly BoosterStage stage;

    public BoosterTests()
    {
        File.WriteAllText(Path.Combine(folder, "prop.animator.xml"), Moves);
        ContentCatalogue.Open(folder);
        prop = new("Prop");
        prop.AddComponent<Animator>().Controller = ContentCatalogue.Load<AnimatorController>("prop");
        prop.Transform.LocalPosition = new(9, 9, 0);
        new ServiceProvider([typeof(BoosterStage)], false, false).InitServicesAsync().Forget();
        Step(3);
        stage = Service.Get<BoosterStage>();
        EventManager.Listen<M3_Play_BoosterBoardTapEvent>((_, tap) => events.Add($"{tap.BoosterType} tapped"));
        EventManager.Listen<M3_Play_BoosterAppliedEvent>((_, applied) => events.Add($"{applied.BoosterType} applied"));
    }

    [Theory]
    [InlineData('2', "!")]      // one hit
    [InlineData('B', ".")]      // gone for good
    public void The_stapler_hits_only_the_chosen_square(char letter, string after)
    {
        pieces.Text.With('B', TextBoard.Plain("Box", kind => kind.canFall = false, 5));
        pieces.Text['2'].tileArchetype!.fullyDestroyedByStapler = false;
        var controller = Start($"2{letter}2");
        var stapler = Heel();
        var applied = stapler.ApplyBooster(new(1, 0), controller, level.Token);
        Assert.Equal((true, false, "Stapler tapped"), (stapler.BoosterActive, applied.IsCompleted, string.Join(", ", events)));
        StepUntil(() => applied.IsCompleted);
        Assert.True(applied.Result);
        Assert.Equal((false, "Stapler tapped, Stapler applied"), (stapler.BoosterActive, string.Join(", ", events)));
        controller.UpdateBoard();
        Assert.Equal($"2{after}2", pieces.Show(controller.BoardState));
        StepUntil(() => prop.Transform.LocalPosition == new Vector3(9, 9, 0));
    }

    [Fact]
    public void Leaving_a_level_before_the_stapler_lands_does_not_use_it_up()
    {
        var controller = Start("222");
        var applied = Heel().ApplyBooster(new(1, 0), controller, level.Token);
        Step(2, 0.05f);
        level.Cancel();
        StepUntil(() => applied.IsCompleted);
        Assert.Equal(("222", "Stapler tapped"), (pieces.Show(controller.BoardState), string.Join(", ", events)));
    }

    [Fact]
    public void The_spiral_hits_the_squares_around_its_target_and_then_releases_all_tiles()
    {
        pieces.Text['2'].tileArchetype!.canFall = true;
        var controller = Start("2222222/2222222/2222222/2222222/2222222/2222222");
        int squares = 0;
        EventManager.Listen("SpiralBombDamageTileEvent", _ => squares++);
        var spiral = Spiral();
        Assert.True(spiral.ApplyBooster(new(4, 1), controller, level.Token).Result);
        Assert.True(controller.BoardState.Tiles[6, 3]!.Frozen);
        StepUntil(() => !spiral.BoosterActive);
        Assert.Equal(("22!!!!!/22!!!!!/22!!!!!/22!!!!!/2222222/2222222", 20), (pieces.Show(controller.BoardState), squares));
        Assert.All(controller.BoardState.AllTiles, tile => Assert.False(tile.Frozen));
        Assert.Equal("SpiralBomb tapped, SpiralBomb applied", string.Join(", ", events));
    }

    [Fact]
    public void An_interrupted_spiral_releases_all_tiles()
    {
        pieces.Text['2'].tileArchetype!.canFall = true;
        var controller = Start("222/222/222");
        var spiral = Spiral();
        spiral.ApplyBooster(new(1, 1), controller, level.Token).Forget();
        StepUntil(() => pieces.Show(controller.BoardState).Contains('!'));
        EngineObject.Destroy(prop);
        StepUntil(() => !spiral.BoosterActive);
        Assert.All(controller.BoardState.AllTiles, tile => Assert.False(tile.Frozen));
    }

    [Fact]
    public void The_paint_booster_turns_the_second_colour_into_the_first_and_all_match_at_once()
    {
        ContentCatalogue.Open(GameContent.Folder);
        var paint = (Wildcard_BoosterArchetype)ContentCatalogue.Load<Wildcard_BoosterArchetype>("settings/match3/boosters/Wildcard").Copy();
        paint.gemTargetFX = new SceneObject("Drop");
        paint.SetWildcard(prop);
        (paint.redFactory, paint.blueFactory) = (pieces.Text['r'], pieces.Text['b']);
        var controller = Start("rrbgbrr/ybrrgry");
        Assert.True(paint.ApplyBooster(new(0, 0), controller, level.Token).Result);
        Assert.Equal([(1, 1), (2, 0), (4, 0)], stage.Painted.Select(gem => (gem.Tile.Position.X, gem.Tile.Position.Y)).Order());
        StepUntil(() =>
        {
            if (paint.BoosterActive) controller.UpdateBoard();
            return !paint.BoosterActive;
        });
        Assert.Equal("rrrgrrr/yrrrgry", pieces.Text.Write(controller.BoardState).Replace('\n', '/'));
        Assert.Empty(stage.Panel.Transform.Children);
        controller.UpdateBoard();
        Assert.Equal("***g***/y***gry", pieces.Show(controller.BoardState));
    }

    [Fact]
    public void A_booster_that_cannot_be_applied_is_not_used_up()
    {
        var controller = Start("rrb");
        BoosterArchetype[] boosters = [Heel(), Spiral(), SettingsAsset.Create<Wildcard_BoosterArchetype>("Paint")];
        Assert.All(boosters, booster => Assert.False(booster.ApplyBooster(new(20, 20), controller, level.Token).Result));
        EngineObject.Destroy(prop);
        Assert.All(boosters, booster => Assert.False(booster.ApplyBooster(new(1, 0), controller, level.Token).Result));
        Assert.All(boosters, booster => Assert.Throws<InvalidOperationException>(booster.OnLevelStart));
        Assert.Empty(events);
    }

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(folder, true);
    }

    BoardController Start(string rows)
    {
        var board = pieces.Build(rows);
        return new(SettingsAsset.Create<Match3Level>("Test"), board, board.Goals);
    }

    Heel_BoosterArchetype Heel()
    {
        var stapler = SettingsAsset.Create<Heel_BoosterArchetype>("Stapler");
        stapler.SetHeel(prop);
        stapler.OnLevelStart();
        return stapler;
    }

    SpiralBomb_BoosterArchetype Spiral()
    {
        var spiral = SettingsAsset.Create<SpiralBomb_BoosterArchetype>("Spiral");
        spiral.SetSprialBomb(prop);
        return spiral;
    }
}
