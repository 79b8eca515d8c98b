namespace Veyra.Core;

/// <summary>The player's progress in a season.</summary>
public interface ISeasonPassChestData
{
    /// <summary>Whether the player has unlocked the paid rewards.</summary>
    bool PremiumActivated { get; }
}
