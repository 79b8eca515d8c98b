using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Scripts;
using Veyra.Server;

namespace Veyra.Store;

/// <summary>Credits that every win puts aside, and that can be bought at a good price once there are enough.</summary>
public sealed class PiggyBankService : IServiceStandard
{
    public const string ProductId = "vx_piggybank";

    public static bool CanDisplay =>
        Service.Get<IRemoteConfigService>().RemoteConfigValueEquals("piggy_bank_enabled", true, true)
        && CoreData.Match3Level >= Settings.EnabledFromLevel
        && LevelInAll - CoreData.ClaimedPiggyBankLvl > Settings.CooldownLevelsCount
        && EmbeddedScriptService.ExecuteCustom<bool>("PiggyBankEnabled");

    public static int CurrentAmount => Math.Min(CoreData.PiggyBank, MaxCapacity);

    public static int MinPurchasable => Settings.MinPurchasable_b;

    public static int MaxCapacity => Settings.MaxCapacity_b;

    public static bool IsFull => CurrentAmount >= MaxCapacity;

    public static bool CanPurchase => CurrentAmount >= MinPurchasable;

    static PiggyBankSettings Settings => VeyraServerSettings.Settings.PiggyBankSettings;

    static UserCoreData CoreData => ServerService.User.CoreData;

    /// <summary>Includes the endless levels, or a bank emptied at the end of the story would cool down for ever.</summary>
    static int LevelInAll => CoreData.Match3Level + Math.Max(CoreData.EndlessMatch3Level - 1, 0);

    public void InitEssentials() { }

    public void InitFinal()
    {
        Service.Get<IStoreService>().ProductClaims[ProductId] = ClaimPiggyBank;

        // It was paid for, and the game was closed before it was emptied.
        if (ServerService.User.OwnsItem(ProductId) && CanPurchase) ClaimPiggyBank().Forget();
    }

    async Task ClaimPiggyBank()
    {
        if (!CanPurchase) throw new InvalidOperationException("User does not have enough stored in the piggy bank to purchase");
        int amount = CurrentAmount;
        await SafeServerCall.Create(() => ServerService.User.RunGenericUpdateServerScript("Entity-ClaimPiggyBank"))
            .OnFailureReFetchInventory().OnFailureReFetchUserData()
            .OnFailureCheckStillRequired(() => Task.FromResult(CoreData.PiggyBank > 0))
            .Execute();
        EventManager.Fire(this, new PiggyBankClaimedEvent { ClaimedCredits = amount });
    }
}
