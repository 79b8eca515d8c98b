namespace Veyra.Core;

/// <summary>How long it is quiet between two advertisements, by how far the player is.</summary>
public sealed partial class InterstitialAdCooldowns
{
    public InterstitialAdCooldown[]? cooldowns;

    /// <returns>Seconds; -1 where nothing is said for the level.</returns>
    public int GetCooldownSeconds(int _match3Level) =>
        cooldowns?.Where(one => one.startLevel <= _match3Level).MaxBy(one => one.startLevel)?.cooldownSeconds ?? -1;
}
