namespace Veyra.Core;

/// <summary>Credits that winning saves up, and that are then sold at a good price.</summary>
public sealed class PiggyBankSettings
{
    public int EarnedPerLevel = 50;
    public int MaxCapacity_b = 1500;

    /// <summary>It can be bought once it holds so much.</summary>
    public int MinPurchasable_b = 1000;

    public int EnabledFromLevel = 5;

    /// <summary>Levels to win after it was bought before the next one shows.</summary>
    public int CooldownLevelsCount = 2;
}
