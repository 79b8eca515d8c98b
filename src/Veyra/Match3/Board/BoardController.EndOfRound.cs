using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Analytics;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Match3;

partial class BoardController
{
    /// <summary>How many bombs a level without a turn limit gives.</summary>
    const int BombsOfEndlessLevel = 3;

    /// <summary>How many rounds of explosions to run before giving up on a board that never rests.</summary>
    const int MaxDetonationRounds = 1000;

    /// <summary>Seconds after which the level's own reward appears on the coin counter.</summary>
    const int SecondsToCompletionCoins = 3;

    const float SecondsBetweenDetonations = 0.5f;

    static readonly BoosterType[] bonusTypes = [BoosterType.Homing, BoosterType.Rocket, BoosterType.Bomb];

    /// <summary>
    /// The bonus for a won level: the remaining turns become bombs, all bombs go off, and each pays coins. Running it on a copy
    /// tells in advance what the board on screen will pay.
    /// </summary>
    /// <param name="immediate">Skips pauses and effects.</param>
    /// <param name="cancel">Ends it early, with the coins earned so far.</param>
    /// <returns>The coins from the bombs, without the level's own reward.</returns>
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
                // On screen, the view ticks the board.
                if (immediate) BoardState.Tick();
                else await Wait.Seconds(SecondsBetweenDetonations, cancel);
            }
        }
        catch (OperationCanceledException) { }
        catch (Exception error)
        {
            // The level is won either way, so the caller always gets a number.
            EngineLog.Exception(error, this);
            AnalyticsManager.ReportException(error);
        }
        return coins;
    }

    /// <summary>Adds to the on-screen coin counter after a delay, if it is still there.</summary>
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

    /// <summary>Draws once for every gem that could go, before the first bomb is placed.</summary>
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

    // Skips bombs that came from a spawner, and sets off rainbow bombs one at a time.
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
