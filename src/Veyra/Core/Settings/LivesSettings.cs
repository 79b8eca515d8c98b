using Larkspur.GameFramework;
using Newtonsoft.Json;

namespace Veyra.Core;

/// <summary>How lives come back.</summary>
public sealed class LivesSettings
{
    /// <summary>Lives come back by themselves up to this count.</summary>
    public int RechargeUntilLives;

    /// <summary>The same for players with the paid season pass.</summary>
    public int RechargeUntilLivesSeasonPass = 8;

    /// <summary>Seconds until the next life.</summary>
    public int RechargeTime;

    /// <summary>Credits for all missing lives at once.</summary>
    public int RechargeLivesCost = 500;

    /// <summary>Seconds until the same friend can be given, or asked for, a life again.</summary>
    public int GiftLifeToFriendRechargeTime = 86400;

    /// <summary>Seconds for which a gift waits in the mailbox.</summary>
    public int GiftLifeNotificationLiveSeconds = 259200;

    [JsonIgnore]
    public int MaxRechargeableLives =>
        Service.TryGet<IProgressionEventService>()?.SeasonPassChestData is { PremiumActivated: true }
            ? RechargeUntilLivesSeasonPass
            : RechargeUntilLives;
}
