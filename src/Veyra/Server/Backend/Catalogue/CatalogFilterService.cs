using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Scripts;
using Veyra.Store;

namespace Veyra.Server;

/// <summary>Services that need the catalogue as the player sees it depend on this.</summary>
public interface ICatalogFilterService : IService;

public partial class ServerService
{
    /// <summary>
    /// Decides which items of the catalogue the player can see, and for how long. Each pass reapplies the items' rules, removes what is
    /// hidden or meant for other players, and publishes the rest as <see cref="CatalogItems"/>.
    /// </summary>
    [DependsOn(typeof(ServerService), typeof(IRemoteConfigService), typeof(EmbeddedScriptService))]
    public sealed partial class CatalogFilterService : ICatalogFilterService, IServiceStandard
    {
        const string LogCategory = nameof(ServerService);

        IReadOnlyList<ICatalogItem>? originalCatalog;

        /// <summary>Raised at the end of every pass.</summary>
        public event Action? OnCatalogFiltered;

        static DateTime Now => Server.ServerTimeUTCNow;

        static bool ShowsEverything => User.DevData.ShowAllBundles;

        public static bool UseEnvironmentItemsABVariant => RemoteText("environment_items_variant") == "b";

        public static string StarterPackABVariant => RemoteText("starter_pack_iap_variant") ?? "a";

        /// <summary>Depends on what the player has spent, in cents.</summary>
        public static string CurrencyPackABVariant => User.CoreData switch
        {
            _ when RemoteValue("currency_pack_variants")?.BooleanValue != true => "a",
            { TotalRMSpend: <= 1998, HighestRMSpend: < 499 } => "b",
            { TotalRMSpend: > 2998, AverageRMSpend: >= 999 } => "c",
            _ => "a",
        };

        /// <summary>Depends on the player's largest purchase, in cents. The remote key only has to exist: its value is ignored.</summary>
        public static string LTOBundleABVariant => User.CoreData.HighestRMSpend switch
        {
            _ when RemoteValue("lto_price_segmentation_enabled") is null => "a",
            < 999 => "a",
            < 1999 => "b",
            < 3999 => "c",
            _ => "d",
        };

        public void InitEssentials()
        {
            originalCatalog = CatalogItems;
            ImportBundleViewTimes();
            OverrideCatalog();
            Log.Info(LogCategory, $"The catalogue shows {CatalogItems.Count} of its {originalCatalog.Count} items");
            OnReFetch += ServerService_OnReFetch;
            User.CustomUpdaterCallbacks[ViewTimesAnswerKey] = OnUserDataUpdate;
        }

        // The store needs the catalogue to start, so this can only subscribe to it afterwards.
        public void InitFinal() => Service.Get<IStoreService>().OnPurchase += ItemChanged;

        /// <summary>Runs a pass. If a rule is faulty, this throws, and the published catalogue stays unchanged.</summary>
        public void OverrideCatalog()
        {
            var catalog = originalCatalog ?? throw new InvalidOperationException("Original Catalog not set");
            foreach (var item in catalog) item.ResetCustomDataOverrides();
            itemOverridesProcessed.Clear();
            foreach (var item in catalog) ApplyItemOverrides(item, false);

            var passing = catalog.Where(item => ShowsEverything || CatalogItemABVariantAvailable(item) && !IsItemHidden(item)).ToList();
            passing.ForEach(StoreCatalogData);
            Instance.catalogItems = passing;
            Instance.catalogItemsLookup.Clear();
            foreach (var item in passing) Instance.catalogItemsLookup[item.ItemId] = item;
            OnCatalogFiltered?.Invoke();
        }

        public static bool IsItemHidden(ICatalogItem item) => JsonHelper.IsJTokenTrue(item.CustomData.GetValueOrDefault("hidden"));

        public static bool CatalogItemABVariantAvailable(ICatalogItem item)
        {
            if (!item.CustomData.TryGetValue("ab_variant", out var token)) return true;
            string variant = token.ToString().ToLowerInvariant();
            if (item.ItemClass == "coinpack") return variant == CurrencyPackABVariant;
            if (IsItemABVariantOfBundle(item.ItemId, "vx_bundle_starterpack_initial")) return variant == StarterPackABVariant;
            if (item.ItemClass == "LTO_Bundle") return variant == LTOBundleABVariant;
            return item.ItemClass == "environment-item" && UseEnvironmentItemsABVariant;
        }

        Task ServerService_OnReFetch()
        {
            itemExtraData.Clear();
            ImportBundleViewTimes();
            OverrideCatalog();
            return Task.CompletedTask;
        }

        void ItemChanged(string itemID, bool result)
        {
            if (itemDependencies.Any(wanted => IsItemABVariantOfBundle(itemID, wanted))) OverrideCatalog();
        }

        static string? RemoteText(string key) => RemoteValue(key)?.StringValue?.ToLowerInvariant();
    }
}
