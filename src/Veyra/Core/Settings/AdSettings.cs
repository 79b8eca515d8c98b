namespace Veyra.Core;

/// <summary>When advertisements may show between levels.</summary>
public sealed class AdSettings
{
    /// <summary>Locales of devices on which none show.</summary>
    public string[] InterstitialExcludedCountries = [];

    /// <summary>The age of an account, in whole days, from which they show.</summary>
    public int DaysFromUserCreationTriggeringInterstitials = 5;

    /// <summary>Whoever has bought so many coins sees none any more.</summary>
    public int MinCoinTokensPurchasedToDisableInterstitials = 2000;

    public InterstitialAdCooldowns? InterstitialAdCooldownControlVariant;

    /// <summary>Other pauses, for groups that test them.</summary>
    public InterstitialAdCooldownVariants[]? InterstitialAdCooldownVariants;

    /// <summary>The pauses of a variant, or the usual ones where it has none.</summary>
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

/// <summary>How long it is quiet between two advertisements, by how far the player is.</summary>
public sealed class InterstitialAdCooldowns
{
    public InterstitialAdCooldown[]? cooldowns;

    /// <returns>Seconds; -1 where nothing is said for the level.</returns>
    public int GetCooldownSeconds(int match3Level) =>
        cooldowns?.Where(one => one.startLevel <= match3Level).MaxBy(one => one.startLevel)?.cooldownSeconds ?? -1;

    public sealed class InterstitialAdCooldown
    {
        public int startLevel, cooldownSeconds;
    }
}
