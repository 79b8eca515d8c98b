namespace Veyra.Core;

public sealed class InterstitialAdCooldownVariants
{
    public string VariantName = "";
    public InterstitialAdCooldowns? Cooldowns;
}
