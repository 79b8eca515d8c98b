using System.Numerics;
using Veyra.Match3;

namespace Veyra.Tests.Match3.Effects;

public sealed class FlightTests : EffectsOnScreen
{
    readonly CancellationTokenSource level = new();

    SceneObject LaunchBomb(Func<Int2?> repick, out Task flight, Tile? targetTile = null)
    {
        ShowWith("rg");
        Rules.BoardState.MarkedHomingPositions.Add(new(new(5, 1), null));     // as the rules do while a bomb flies
        var bomb = Effects.CreateNewHomingBomb();
        bomb.Transform.Position = Board.BoardToLocalPosition(new Int2(1, 1));
        flight = Effects.SpawnHomingBomb(new(1, 1), new(5, 1), targetTile, bomb, level.Token, repick);
        return bomb;
    }

    [Fact]
    public void A_homing_bomb_whose_target_changes_in_flight_lands_on_the_new_one()
    {
        Int2? chosen = null;
        var bomb = LaunchBomb(() => chosen, out var flight);
        Frames(28);
        Assert.InRange(bomb.Transform.Position.X, 3, 5);
        chosen = new(2, 5);
        StepUntil(() => flight.IsCompleted, 120, 1 / 60f);
        Assert.Equal(new Vector3(2, -5, 0), bomb.Transform.Position);
        Assert.Contains(LiveEffects, effect => effect != bomb && effect.Transform.Position == new Vector3(2, -5, 0));
        StepUntil(() => !LiveEffects.Any(), 240, 1 / 60f);
    }

    [Theory]
    [InlineData(10)]
    [InlineData(34)]
    public void A_cancelled_homing_flight_returns_its_bomb_to_the_pool(int frames)
    {
        var bomb = LaunchBomb(() => null, out var flight);
        Frames(frames);
        level.Cancel();
        Frames(2);
        Assert.True(flight.IsCompletedSuccessfully);
        Assert.False(bomb.ActiveSelf);
    }

    [Fact]
    public void An_unused_homing_bomb_is_reclaimed_and_reported_once_the_board_rests()
    {
        ShowWith("rg");
        var bomb = Effects.CreateNewHomingBomb();
        Frames(31);
        Assert.True(bomb.ActiveSelf);
        Frames(1);
        Assert.False(bomb.ActiveSelf);
        Assert.Equal(["Cleaning up homing bombs that have not been properly released."], Faults);
    }

    [Theory]
    [InlineData(1, 0, 17, 0)]
    [InlineData(-1, 0, -11, 180)]
    [InlineData(0, -1, 2, 90)]
    [InlineData(0, 1, 2, -90)]
    public void A_rocket_flies_nose_first_off_the_screen_and_returns_to_its_pool(int x, int y, int endX, float angle)
    {
        ShowWith("rg");
        var flight = Effects.SpawnRocketPFX(new(2, 3), new(x, y), null, level.Token);
        var rocket = Assert.Single(LiveEffects);
        Assert.Equal(angle, rocket.Transform.LocalRotation, 0.01f);
        var picture = rocket.GetComponent<SpriteRenderer>()!;
        StepUntil(() => !picture.Enabled, 90, 1 / 60f);
        Assert.Equal(endX, rocket.Transform.Position.X, 0.01f);
        StepUntil(() => flight.IsCompleted, 180, 1 / 60f);
        Assert.False(rocket.ActiveSelf);
    }

    [Fact]
    public void Launched_rockets_are_reset_for_the_next_launch()
    {
        ShowWith("rg");
        for (int launch = 0; launch < 2; launch++)
        {
            var flight = Effects.SpawnDuelRockets(false, new(2, 3), level.Token);
            var pad = Assert.Single(LiveEffects);
            var rockets = pad.GetComponent<RocketLaunchPFX>()!;
            Assert.True(rockets.RightPen.GetComponent<SpriteRenderer>()!.Enabled);
            Assert.Equal(new Vector3(2, -3, 0), rockets.RightPen.Transform.Position);
            Frames(30);
            Assert.True(rockets.RightPen.Transform.Position.Y < -3.5f && rockets.LeftPen.Transform.Position.Y > -2.5f);
            StepUntil(() => flight.IsCompleted, 240, 1 / 60f);
            Assert.False(pad.ActiveSelf);
        }
    }

    [Theory]
    [InlineData(3, 3, 1, 0)]
    [InlineData(1, 3, -1, 0)]
    [InlineData(2, 2, 1, 90)]
    [InlineData(2, 4, 1, -90)]
    public void The_effect_of_two_merging_bombs_is_oriented_correctly_from_any_side(int x, int y, float scale, float turn)
    {
        ShowWith("@");
        var bomb = Rules.BoardState.Tiles[2, 3]!;
        var other = GameContent.Load<TileFactory>("settings/match3/bombs/Homing").CreateTile(new(x, y), Rules.BoardState, default);
        var task = Effects.SpawnBoosterCombine((Bomb_Tile)bomb, View(bomb), (Bomb_Tile)other, View(other), level.Token);
        var effect = Assert.Single(LiveEffects, e => e.GetComponent<BoosterCombineEffect>() != null).Transform;
        Assert.Equal((scale, turn, new Vector3(2, -3, 0)), (effect.LocalScale.X, effect.LocalRotation, effect.Position));
        Assert.Equal("rainbow-bomb", effect.Find("Both")!.Object.GetComponent<SpriteRenderer>()!.Sprite!.Name);
        var upright = effect.Find("Both")!.TransformPoint(Vector3.UnitY) - effect.Find("Both")!.Position;
        Assert.Equal(0, MathF.Atan2(upright.X, upright.Y), 0.01f);
        StepUntil(() => task.IsCompleted, 60, 1 / 60f);

        static SceneObject_TileViewData View(Tile tile) => (SceneObject_TileViewData)Board.GetTileViewData(tile, true)!;
    }
}
