namespace Veyra.Events;

/// <summary>The premium season pass was bought.</summary>
public struct SeasonPassPremiumPurchased
{
    /// <summary>The screen that led to it.</summary>
    public string openContext;
}
