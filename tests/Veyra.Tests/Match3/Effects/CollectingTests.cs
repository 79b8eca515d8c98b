using System.Numerics;
using Veyra.Match3;

namespace Veyra.Tests.Match3.Effects;

public sealed class CollectingTests : EffectsOnScreen
{
    readonly CancellationTokenSource level = new();

    GoalTarget Target => Rules.Goals.SelectMany(goal => goal.GetTargets()).First();

    [Fact]
    public void A_collected_piece_counts_when_it_reaches_the_goal_display()
    {
        ShowWith("rg");
        var flight = Effects.SpawnGoalIconFlyout(null, new(2, -3), Target, level.Token);
        Assert.Equal((1, 0, true), (Goals.Reserved, Goals.Counted, Effects.GoalFlyoutActive));
        var icon = Assert.Single(LiveEffects);
        StepUntil(() => flight.IsCompleted, 120, 1 / 60f);
        Assert.Equal((1, 1, false), (Goals.Pulses, Goals.Counted, Effects.GoalFlyoutActive));
        Assert.Equal(CountingGoals.Place.X, icon.Transform.Position.X, 0.01f);
        StepUntil(() => !icon.ActiveSelf, 60, 1 / 60f);
    }

    [Fact]
    public void A_cancelled_flight_to_the_goal_counts_nothing_and_ends_when_effects_are_cleared()
    {
        ShowWith("rg");
        Effects.SpawnGoalIconFlyout(null, new(2, -3), Target, level.Token).Forget();
        Frames(10);
        level.Cancel();
        Frames(5);
        Assert.Equal((0, 0, true), (Goals.Pulses, Goals.Counted, Effects.GoalFlyoutActive));
        Effects.ClearAllEffects();
        Assert.False(Effects.GoalFlyoutActive);
        Assert.Empty(LiveEffects);
    }

    [Fact]
    public void Coins_are_counted_when_they_reach_the_coin_counter()
    {
        ShowWith("rg");
        var counter = new CoinCounter();
        Board.SetCurrencyUI(counter);
        var payment = Effects.SpawnCoinPFX(new Int2(2, 3), 12, level.Token);
        Assert.Equal(12, Coins.ParticleCount);
        Frames(30);
        Assert.Equal(0, counter.Coins);
        StepUntil(() => payment.IsCompleted, 90, 1 / 60f);
        Assert.Equal(12, counter.Coins);
        StepUntil(() => Coins.ParticleCount is > 0 and < 6, 90, 1 / 60f);
        Assert.True(counter.Hits > 0);
        foreach (var coin in Coins.Particles)
            if (coin.RemainingLifetime < 0.05f) Assert.Equal(counter.GetUIPosition().X, coin.Position.X, 0.1f);
    }

    static ParticleSystem Coins =>
        Effects.Transform.Children.Select(c => c.Object.GetComponent<ParticleSystem>()).First(system => system != null)!;

    sealed class CoinCounter : ICurrencyUI
    {
        public int Coins, Hits;

        public Vector2 GetUIPosition() => new(9, 3);

        public void IncrementCashCount(int amount) => Coins += amount;

        public void CashHitUI() => Hits++;

        public void SetMaxCurrency(int maxCurrency) { }
    }
}
