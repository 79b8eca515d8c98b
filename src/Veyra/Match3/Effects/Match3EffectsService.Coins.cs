using System.Numerics;

namespace Veyra.Match3;

// Coins burst out of the board and are drawn into the coin counter.
partial class Match3EffectsService
{
    /// <summary>It emits nothing by itself, only counted coins.</summary>
    ParticleSystem cashParticleSystem = null!;

    int previousCashParticleCount;

    void CreateCashParticles()
    {
        var template = ViewLibrary.CashPFXTemplate;
        cashParticleSystem = template.Instantiate(Object).GetComponent<ParticleSystem>() ?? throw new InvalidOperationException($"No particle system found on {template.Name}");
        cashParticleSystem.SetEmission(false);
    }

    /// <summary>Lets coins fly out of a square to the counter, which counts them when they arrive.</summary>
    public async Task SpawnCoinPFX(Int2 position, int count, CancellationToken cancel)
    {
        if (Board is not { } board) return;
        EmitCoins(board, position, count);
        await Wait.Seconds(CoinFlightTime, cancel);
        IncrementUICashCount(count);
    }

    /// <summary>Lets coins fly from all over the board.</summary>
    public async Task SpawnCoinPFX(int count, CancellationToken cancel)
    {
        if (Board is not { } board || match3Service.BoardController is not { } controller) return;
        var places = controller.BoardState.AllCells.Select(cell => (Order: Chance.Value, cell.Position.XY)).ToArray();
        Array.Sort(places, static (a, b) => a.Order.CompareTo(b.Order));
        for (int i = 0; i < count; i++) EmitCoins(board, places[i % places.Length].XY, 1);
        await Wait.Seconds(CoinFlightTime, cancel);
        IncrementUICashCount(count);
    }

    public void IncrementUICashCount(int amount) => Board?.CurrencyUI?.IncrementCashCount(amount);

    float CoinFlightTime => (cashParticleSystem.StartLifetime.Min + cashParticleSystem.StartLifetime.Max) / 2;

    void EmitCoins(BoardUI board, Int2 position, int count)
    {
        cashParticleSystem.Transform.Position = board.BoardToLocalPosition(position);
        cashParticleSystem.Emit(count);
    }

    /// <summary>Pulls each coin ever harder to the counter in the last second of its life.</summary>
    void SteerCoins()
    {
        var coins = cashParticleSystem != null ? cashParticleSystem.Particles : [];
        if (coins.Length == 0 || Board?.CurrencyUI is not { } counter) return;
        if (coins.Length < previousCashParticleCount) counter.CashHitUI();
        previousCashParticleCount = coins.Length;
        var target = new Vector3(counter.GetUIPosition(), 0);
        foreach (ref var coin in coins)
        {
            float pull = Math.Clamp(MathF.Pow(1 - coin.RemainingLifetime, 5), 0, 1);
            coin.Position += (target - coin.Position) * pull;
        }
    }
}
