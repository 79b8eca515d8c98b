using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Analytics;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Match3;

partial class BoardController
{
    /// <summary>Bombs that a level without a limit of turns gives.</summary>
    const int BombsOfEndlessLevel = 3;

    /// <summary>After so many rounds of explosions a board that never rests is left alone.</summary>
    const int MaxDetonationRounds = 1000;

    /// <summary>Seconds after which the level's own reward appears on the coin counter.</summary>
    const int SecondsToCompletionCoins = 3;

    const float SecondsBetweenDetonations = 0.5f;

    static readonly BoosterType[] bonusTypes = [BoosterType.Homing, BoosterType.Rocket, BoosterType.Bomb];

    /// <summary>
    /// The bonus of a won level: the turns that are left become bombs, all bombs go off, and each pays coins. Played on a copy
    /// at once it tells what the same board will pay when everybody watches.
    /// </summary>
    /// <param name="immediate">Without pauses and effects.</param>
    /// <param name="cancel">Ends it early, with the coins earned until then.</param>
    /// <returns>The coins of the bombs, without those for the level.</returns>
    public async Task<int> RunEndOfRoundBonusSequence(BoosterTileLibrary tileLibrary, bool immediate, CancellationToken cancel = default)
    {
        int coins = 0;
        try
        {
            BoardState.ToggleEORSequence();
            var settings = VeyraServerSettings.Settings.Match3Settings;
            if (!immediate) IncrementUICashCountWithDelay(settings.CompleteLevelCoins, SecondsToCompletionCoins);
            foreach (var tile in BoardState.AllTiles)
                if (tile is Bomb_Tile) tile.Frozen = true;
            await PlaceBonusBombs(tileLibrary, Math.Max(1, settings.TurnsPerEORBomb), immediate, cancel);
            if (!immediate) await BoardState.Animation.WaitDelay(BoardView.AnimationSettings.RainbowComboReplaceTime);

            BoardState.TileDestroyed += tile =>
            {
                if (tile is not Bomb_Tile bomb) return;
                int earned = CoinsFor(bomb.BombType, settings);
                coins += earned;
                if (!immediate) Service.TryGet<ICoinEffects>()?.SpawnCoinPFX(bomb.Position, earned, cancel).Forget();
            };
            for (int round = 0; round < MaxDetonationRounds; round++)
            {
                cancel.ThrowIfCancellationRequested();
                DetonateBombs();
                if (BoardState.AtRest) break;
                // While it is watched, the view ticks the board.
                if (immediate) BoardState.Tick();
                else await Wait.Seconds(SecondsBetweenDetonations, cancel);
            }
        }
        catch (OperationCanceledException) { }
        catch (Exception error)
        {
            // The level is won either way, so its flow always gets a number.
            EngineLog.Exception(error, this);
            AnalyticsManager.ReportException(error);
        }
        return coins;
    }

    /// <summary>Adds to the coin counter on the screen, if there still is one then.</summary>
    public void IncrementUICashCountWithDelay(int amount, int delaySeconds)
    {
        Run().Forget();

        async Task Run()
        {
            await Wait.Seconds(delaySeconds);
            Service.TryGet<ICoinEffects>()?.IncrementUICashCount(amount);
        }
    }

    async Task PlaceBonusBombs(BoosterTileLibrary library, int turnsPerBomb, bool immediate, CancellationToken cancel)
    {
        int count = Level.InfiniteTurns ? BombsOfEndlessLevel : (int)MathF.Ceiling((float)TurnsRemaining / turnsPerBomb);
        var timing = BoardView.AnimationSettings;
        float pause = Math.Min(timing.MaxEORReplaceTimePerTile, timing.EORReplaceTime / Math.Max(1, count));
        foreach (var position in ChooseGemsForBombs(count))
        {
            PlaceBonusBomb(position, library);
            TurnsMade += turnsPerBomb;
            if (TurnsRemaining < 0) SetRemainingTurns(0);
            if (BoardState.FiresEvents) EventManager.Fire(this, new EORTileSpawnedEvent());
            cancel.ThrowIfCancellationRequested();
            if (!immediate) await BoardState.Animation.WaitDelay(pause);
        }
        cancel.ThrowIfCancellationRequested();
    }

    /// <summary>One draw for every gem that could go, before the first bomb is placed.</summary>
    IEnumerable<Int2> ChooseGemsForBombs(int count) => BoardState.AllTiles
        .Where(tile => tile is StandardColour_Tile { CanSwap: true, Invincible: false } && BoardState.Positioning.IsInPlay(tile.Position))
        .Select(tile => tile.Position).InRandomOrder(BoardState).Take(count);

    void PlaceBonusBomb(Int2 position, BoosterTileLibrary library)
    {
        var factories = library.GetBoosterTileFactory(bonusTypes[BoardState.Random.Index(bonusTypes.Length)]);
        var factory = factories[BoardState.Random.Index(factories.Count)];
        BoardState.Tiles[position]?.Remove();
        BoardState.Tiles[position] = null;
        var bomb = factory.CreateTile(position, BoardState, default);
        bomb.Frozen = true;
        BoardState.Spawning.SpawnTile(bomb);
    }

    // Not those that a spawner has delivered, and one rainbow bomb after the other.
    void DetonateBombs()
    {
        for (int i = 0; i < BoardState.Tiles.Items.Length; i++)
        {
            if (BoardState.Tiles.Items[i] is not Bomb_Tile
                { Exploded: false, State: TileState.AtRest, CreationSource: not Match3Level.CreationSource.Spawner } bomb) continue;
            if (bomb.BombType == BombType.Rainbow && BoardState.RainbowBombActive) continue;
            bomb.TileArchetype.OnTapped(bomb, BoardState);
        }
    }

    static int CoinsFor(BombType type, Match3Settings settings) => type switch
    {
        BombType.Homing => settings.EORCoinsPerHomingBomb,
        BombType.Large => settings.EORCoinsPerLargeBomb,
        BombType.Rainbow => settings.EORCoinsPerRainbowBomb,
        BombType.HorizontalRow or BombType.VerticalRow => settings.EORCoinsPerRocket,
        _ => throw new InvalidOperationException($"Invalid bomb type {type}"),
    };
}
