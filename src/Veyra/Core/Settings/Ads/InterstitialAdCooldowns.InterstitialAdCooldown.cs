namespace Veyra.Core;

public sealed partial class InterstitialAdCooldowns
{
    public sealed class InterstitialAdCooldown
    {
        public int startLevel, cooldownSeconds;
    }
}
