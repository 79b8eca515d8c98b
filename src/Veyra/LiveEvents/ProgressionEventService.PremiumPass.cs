using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Events;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.LiveEvents;

// The premium track is sold as an item, which the running pass uses up.
public sealed partial class ProgressionEventService
{
    public const string PremiumPassProductId = "vx_bundle_seasonpass_consumable";

    /// <summary>The screen that led to the purchase.</summary>
    string purchaseContext = "";

    /// <summary>It was bought just as a pass ran out, or the game was closed before it was used.</summary>
    bool PremiumPassWaits =>
        SeasonPassChestData is { IsEventOver: false, PremiumActivated: false } && ServerService.User.OwnsItem(PremiumPassProductId);

    /// <summary>Shows the purchase sheet for the running pass's premium track.</summary>
    /// <param name="screenName">Where the player asked for it.</param>
    /// <returns>Whether it was bought.</returns>
    public Task<bool> PurchasePremiumPass(string screenName)
    {
        if (SeasonPassChestData is not { IsEventOver: false, PremiumActivated: false }) return Task.FromResult(false);
        purchaseContext = screenName;
        return Service.Get<IStoreService>().Purchase(PremiumPassProductId);
    }

    async Task ClaimPremiumPass()
    {
        await CloudFunction.Run("Entity-ClaimPremiumSeasonPass");
        EventManager.Fire(this, new PremiumSeasonPassClaimedEvent());
    }

    void TellOfPremiumPass(string itemId, bool success)
    {
        if (!success || itemId != PremiumPassProductId) return;
        EventManager.Fire(this, new SeasonPassPremiumPurchased { openContext = purchaseContext });
        EventManager.Fire(this, new ProgressionEventClaimedRewards
        {
            eventID = SeasonPassChestData.ProgressionEventID ?? "",
            claimedRewardItemID = "",
            rewardTrackID = SeasonPassChestData.PremiumTrack,
        });
    }
}
