namespace Veyra.Core;

/// <summary>A gift that shows what credits are good for.</summary>
public sealed class PreWarmerSettings
{
    public int EnabledFromLevel = 45;
    public int PreWarmerCreditsAmount = 500;
}
