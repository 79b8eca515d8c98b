using Veyra.Core;
using Veyra.Match3;

namespace Veyra.Tests.Match3;

public class EndOfRoundTests : GameTest
{
    readonly TextBoard text = new();
    readonly BoosterTileLibrary library = SettingsAsset.Create<BoosterTileLibrary>();

    public EndOfRoundTests()
    {
        var kind = SettingsAsset.Create<QuietBombArchetype>("Bomb");
        library.firecrackerTileFactory = [BombOf(BombType.Homing, kind)];
        library.rocketTileFactories = [BombOf(BombType.VerticalRow, kind)];
        library.bombTileFactory = [BombOf(BombType.Large, kind)];
        text.With('R', BombOf(BombType.Rainbow, kind));
        SetSettings(2);
    }

    [Theory]
    // Turns left, turns per bomb, resulting bombs.
    [InlineData(7, 2, 4)]
    [InlineData(3, 0, 3)]
    [InlineData(0, 2, 0)]
    [InlineData(90, 1, 9)]
    public void Remaining_turns_become_bombs_that_pay_coins(int turns, int turnsPerBomb, int bombs)
    {
        SetSettings(turnsPerBomb);
        // The held gem isn't replaced; the rainbow bomb is there already.
        var controller = Play("rgbyu\nRbrgb", turns, out var held);
        int coins = Finish(controller.Clone());
        var placed = new List<Tile>();
        controller.BoardState.TileDestroyed += tile => { if (tile is Bomb_Tile) placed.Add(tile); };
        Assert.Equal(coins, Finish(controller));
        // Nine gems at most, of which one is held.
        Assert.Equal(Math.Min(bombs, 8) + 1, placed.Count);
        Assert.Equal(1000 + placed.Count - 1, coins);
        Assert.Same(held, controller.BoardState.Tiles[held.Position]);
        Assert.Equal(Math.Max(0, turns - Math.Min(bombs, 8) * Math.Max(1, turnsPerBomb)), controller.TurnsRemaining);
        Assert.True(controller.BoardState.EORActive);
    }

    [Fact]
    public void A_cancelled_end_of_round_bonus_returns_the_coins_earned_so_far()
    {
        var controller = Play("rgbyu\nRbrgb", 5, out _);
        Assert.Equal(0, controller.RunEndOfRoundBonusSequence(library, true, new CancellationToken(true)).Result);
    }

    int Finish(BoardController controller) => controller.RunEndOfRoundBonusSequence(library, true).Result;

    BoardController Play(string rows, int turns, out Tile held)
    {
        var board = text.Build(rows);
        held = board.Tiles[4, 1]!;
        held.PreventSwap = true;
        var controller = new BoardController(SettingsAsset.Create<Match3Level>("Text"), board, []);
        controller.SetRemainingTurns(turns);
        return controller;
    }

    static void SetSettings(int turnsPerBomb)
    {
        var settings = SettingsAsset.Create<VeyraServerSettings>();
        settings.Match3Settings = new()
        {
            TurnsPerEORBomb = turnsPerBomb, EORCoinsPerHomingBomb = 1, EORCoinsPerRocket = 1,
            EORCoinsPerLargeBomb = 1, EORCoinsPerRainbowBomb = 1000,
        };
        VeyraServerSettings.UpdateSettings(settings);
    }

    static QuietBombFactory BombOf(BombType type, ITileArchetype kind)
    {
        var factory = SettingsAsset.Create<QuietBombFactory>(type.ToString());
        factory.TileArchetype = kind;
        factory.Type = type;
        return factory;
    }

    sealed class QuietBombFactory : TileFactory
    {
        public BombType Type;

        public override int StartingHealth => 1;

        public override Tile CreateTile(Int2 position, BoardState boardState, Match3Level.LevelTile entry) =>
            new Bomb_Tile(Type, TileArchetype, position, 1, entry);
    }

    /// <summary>Explodes without hitting anything.</summary>
    sealed class QuietBombArchetype : TileArchetype<Bomb_Tile>
    {
        protected override void OnTileTapped(Bomb_Tile tile, BoardState boardState)
        {
            tile.Exploded = true;
            tile.DestroyTile(boardState);
        }
    }
}
