namespace Veyra.Core;

public sealed partial class ProgressionEventSettings
{
    /// <summary>A season has a second row of rewards, for those who pay.</summary>
    public sealed class SeasonPassEvent : ProgressionEvent
    {
        public List<ProgressionEventTier>? PremiumEventTiers;

        /// <summary>Tiers between two reminders that the pass can be bought.</summary>
        public int PurchaseReminderTierCooldown = 5;

        /// <summary>Points for each further grand prize.</summary>
        public int GrandPrizeRepeatPoints;

        public ProgressionEventTier? GrandPrize;
    }
}
