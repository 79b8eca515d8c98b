using Larkspur.GameFramework;
using Newtonsoft.Json;

namespace Veyra.Core;

/// <summary>How hearts recharge.</summary>
public sealed class LivesSettings
{
    /// <summary>Hearts recharge up to this count.</summary>
    public int RechargeUntilLives;

    /// <summary>The same for players with the paid season pass.</summary>
    public int RechargeUntilLivesSeasonPass = 8;

    /// <summary>Seconds until the next heart.</summary>
    public int RechargeTime;

    /// <summary>The price in credits for refilling all hearts at once.</summary>
    public int RechargeLivesCost = 500;

    /// <summary>Seconds until the player can again give a heart to the same friend, or ask that friend for one.</summary>
    public int GiftLifeToFriendRechargeTime = 86400;

    /// <summary>Seconds for which a gift waits in the post.</summary>
    public int GiftLifeNotificationLiveSeconds = 259200;

    [JsonIgnore]
    public int MaxRechargeableLives =>
        Service.TryGet<IProgressionEventService>()?.SeasonPassChestData is { PremiumActivated: true }
            ? RechargeUntilLivesSeasonPass
            : RechargeUntilLives;
}
