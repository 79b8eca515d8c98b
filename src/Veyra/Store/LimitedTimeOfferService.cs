using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Server;
using Veyra.UI;

namespace Veyra.Store;

/// <summary>
/// Offers of three bundles, which start with a chapter and run once, for a few days. A later offer replaces an earlier one. An offer's id
/// is the name of its type.
/// </summary>
[DependsOn(typeof(ServerService), typeof(IStoreService))]
public sealed class LimitedTimeOfferService : IServiceAsync
{
    public enum LimitedTimeOfferType { Starter = 0, ProgressPoint_A = 1, ProgressPoint_B = 2, ProgressPoint_C = 3 }

    public static readonly IReadOnlyList<LimitedTimeOfferType> AllLimitedTimeOfferTypes = Enum.GetValues<LimitedTimeOfferType>();

    OfferSettings settings = null!;

    /// <summary>The last text, cached because a button needs it in every frame.</summary>
    (long Seconds, string Text) remaining = (-1, "");

    public string EssentialsLoadingMessage => "";
    public string FinalLoadingMessage => "";

    /// <summary>The offer that was started last.</summary>
    public OfferSettings.Offer? ActiveOffer => TypeOf(Record.ActiveLimitedTimeOfferId) is { } type ? Terms(type) : null;

    /// <summary>By the server's clock.</summary>
    public DateTime ActiveOfferEndTime =>
        new DateTime(0, DateTimeKind.Utc).AddSeconds(StateOf(Record.ActiveLimitedTimeOfferId)?.ExpireTime ?? 0);

    /// <summary>The time left for the active offer, in hours, minutes and seconds.</summary>
    public string RemainingTimeText
    {
        get
        {
            long seconds = (long)Math.Max(SecondsLeft(Record.ActiveLimitedTimeOfferId), 0);
            if (seconds != remaining.Seconds) remaining = (seconds, TimeText.Hours(TimeSpan.FromSeconds(seconds)));
            return remaining.Text;
        }
    }

    static bool OffersEnabled => Service.Get<IRemoteConfigService>().RemoteConfigValueEquals("lto_enabled", true, true);

    static Monetisation Record => ServerService.User.Monetisation;

    /// <summary>The server's time as the record holds it: in seconds since the year 1.</summary>
    static double Now => (double)ServerService.Server.ServerTimeUTCNow.Ticks / TimeSpan.TicksPerSecond;

    public async Task InitEssentials()
    {
        settings = await VeyraAssets.LoadAssetAsync<OfferSettings>("settings/offers");
        Service.Get<IStoreService>().OnPurchase += NoteBoughtBundle;
    }

    public Task InitFinal() => Task.CompletedTask;

    public bool CanShowLimitedTimeOffer(string? offerId) => TypeOf(offerId) is { } type && CanShowLimitedTimeOffer(type);

    public bool CanShowLimitedTimeOffer(LimitedTimeOfferType type)
    {
        var user = ServerService.User;
        if (!OffersEnabled || user.CoreData.Match3Level < settings.fromLevel || Terms(type) is not { } terms) return false;
        if (AllLimitedTimeOfferTypes.Any(later => later > type && HasStartedLimitedTimeOffer(later))) return false;
        return HasStartedLimitedTimeOffer(type) ? HasActiveOffer(type) : user.CurrentMainStoryChapter >= terms.fromChapter;
    }

    public bool HasActiveOffer(LimitedTimeOfferType type) => HasActiveOffer(type.ToString());

    /// <summary>Whether it is running, and still has something to sell.</summary>
    public bool HasActiveOffer(string? offerId) => OffersEnabled && !HasOfferExpired(offerId)
        && StateOf(offerId) is { HasStarted: true } and not { SmallBundleBought: true, MediumBundleBought: true, LargeBundleBought: true };

    public bool HasOfferExpired(LimitedTimeOfferType type) => HasOfferExpired(type.ToString());

    public bool HasOfferExpired(string? offerId) =>
        string.IsNullOrEmpty(offerId) || StateOf(offerId) is { HasStarted: true } && SecondsLeft(offerId) < .1;

    public bool HasSeenLimitedTimeOffer(LimitedTimeOfferType type) => StateOf(type.ToString()) is { HasBeenSeen: true };

    public bool HasStartedLimitedTimeOffer(LimitedTimeOfferType type) => StateOf(type.ToString()) is { HasStarted: true };

    /// <summary>Whether a bundle of the active offer has been bought.</summary>
    public bool HasBought(string bundleId) =>
        (StateOf(Record.ActiveLimitedTimeOfferId), SizeOf(bundleId))
        is ({ SmallBundleBought: true }, 0) or ({ MediumBundleBought: true }, 1) or ({ LargeBundleBought: true }, 2);

    public void OnLimitedTimeOfferShown(LimitedTimeOfferType type)
    {
        Record.GetLimitedTimeOfferSaveData(type.ToString()).HasBeenSeen = true;
        Save("Offer seen");
    }

    /// <inheritdoc cref="StartLTO(LimitedTimeOfferType)"/>
    public bool StartLTO(string? offerId) => TypeOf(offerId) is { } type && StartLTO(type);

    /// <summary>Starts an offer's countdown, and makes it the active one.</summary>
    /// <returns>False if offers are disabled, or if this one was started before.</returns>
    public bool StartLTO(LimitedTimeOfferType type)
    {
        if (!OffersEnabled || HasStartedLimitedTimeOffer(type) || Terms(type) is not { } terms) return false;
        Record.ActiveLimitedTimeOfferId = type.ToString();
        Record.GetLimitedTimeOfferSaveData(type.ToString()).ExpireTime = Now + TimeSpan.FromDays(terms.days).TotalSeconds;
        Save("Offer started");
        return true;
    }

    void NoteBoughtBundle(string itemId, bool success)
    {
        if (!success || SizeOf(itemId) is not (>= 0 and var size)) return;
        var state = Record.GetLimitedTimeOfferSaveData(Record.ActiveLimitedTimeOfferId);
        state.SmallBundleBought |= size == 0;
        state.MediumBundleBought |= size == 1;
        state.LargeBundleBought |= size == 2;
        Save("Offer bought");
    }

    /// <summary>From 0 for the active offer's small bundle and its variants; -1 for other items.</summary>
    int SizeOf(string itemId) => ActiveOffer?.bundles.FindIndex(bundle => ServerService.IsItemABVariantOfBundle(itemId, bundle)) ?? -1;

    static LimitedTimeOfferType? TypeOf(string? offerId) => Enum.TryParse(offerId, out LimitedTimeOfferType type) ? type : null;

    OfferSettings.Offer? Terms(LimitedTimeOfferType type) => settings.offers.GetValueOrDefault(type);

    static Monetisation.LimitedTimeOfferData? StateOf(string? offerId) => Record.LimitedTimeOfferSaveInfo.GetValueOrDefault(offerId ?? "");

    static double SecondsLeft(string? offerId) => (StateOf(offerId)?.ExpireTime ?? 0) - Now;

    static void Save(string reason) => AsyncCall.IgnoreAsyncCall(ServerService.User.SaveMonetisationDataAsync(reason));
}

public sealed class OfferSettings : SettingsAsset
{
    public sealed class Offer
    {
        public int fromChapter, days;

        /// <summary>The catalogue's ids of the small, the medium and the large one.</summary>
        public List<string> bundles = [];
    }

    /// <summary>No offer is made before this level.</summary>
    public int fromLevel;

    public Dictionary<LimitedTimeOfferService.LimitedTimeOfferType, Offer> offers = [];
}
