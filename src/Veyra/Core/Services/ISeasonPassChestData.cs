namespace Veyra.Core;

/// <summary>How far the player has come in a season.</summary>
public interface ISeasonPassChestData
{
    /// <summary>Whether the rewards that are paid for are open to the player.</summary>
    bool PremiumActivated { get; }
}
