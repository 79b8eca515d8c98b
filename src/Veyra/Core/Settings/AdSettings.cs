namespace Veyra.Core;

/// <summary>When advertisements may show between levels.</summary>
public sealed class AdSettings
{
    /// <summary>Device locales for which none are shown.</summary>
    public string[] InterstitialExcludedCountries = [];

    /// <summary>The account's age in whole days from which they are shown.</summary>
    public int DaysFromUserCreationTriggeringInterstitials = 5;

    /// <summary>Players who have bought this many credits no longer see any.</summary>
    public int MinCoinTokensPurchasedToDisableInterstitials = 2000;

    public InterstitialAdCooldowns? InterstitialAdCooldownControlVariant;

    /// <summary>Other cooldowns, for test groups.</summary>
    public InterstitialAdCooldownVariants[]? InterstitialAdCooldownVariants;

    /// <summary>A variant's cooldowns, or the usual ones if it has none.</summary>
    public InterstitialAdCooldowns? GetInterstitialAdCooldownVariant(string? variantName)
    {
        var variant = string.IsNullOrEmpty(variantName)
            ? null
            : InterstitialAdCooldownVariants?.FirstOrDefault(one => one.VariantName == variantName);
        return variant?.Cooldowns ?? InterstitialAdCooldownControlVariant;
    }
}

public sealed class InterstitialAdCooldownVariants
{
    public string VariantName = "";
    public InterstitialAdCooldowns? Cooldowns;
}

/// <summary>The cooldown between advertisements, by the player's level.</summary>
public sealed class InterstitialAdCooldowns
{
    public InterstitialAdCooldown[]? cooldowns;

    /// <returns>In seconds; -1 if none is set for the level.</returns>
    public int GetCooldownSeconds(int match3Level) =>
        cooldowns?.Where(one => one.startLevel <= match3Level).MaxBy(one => one.startLevel)?.cooldownSeconds ?? -1;

    public sealed class InterstitialAdCooldown
    {
        public int startLevel, cooldownSeconds;
    }
}
