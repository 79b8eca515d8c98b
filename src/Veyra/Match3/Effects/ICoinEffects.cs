namespace Veyra.Match3;

/// <summary>Shows the coins that a level pays. A service; without it nothing is shown.</summary>
public interface ICoinEffects
{
    /// <summary>Lets coins fly from a square to the counter, which counts them when they arrive.</summary>
    Task SpawnCoinPFX(Int2 position, int count, CancellationToken cancel);

    void IncrementUICashCount(int amount);
}
