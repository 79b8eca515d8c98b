using Larkspur.Logging;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

// When items are shown: from "act" until "expires", or for "duration" seconds from the player's first view.
public partial class ServerService
{
    public sealed partial class CatalogFilterService
    {
        /// <summary>Not a real item: its first view is the player's first visit to the store.</summary>
        public const string StoreViewedItemId = "FakeItem_StoreViewed";

        const string ViewTimesKey = "BundleViewTimes", ViewTimesAnswerKey = "BundleViewTimesUserData";

        /// <summary>First views within this time are saved together.</summary>
        const float SaveDelaySeconds = 5;

        static readonly DateTime NotSet = DateTime.MinValue;

        sealed class ItemExtraData
        {
            public DateTime expiryTime, availableTime;

            /// <summary>The time of the first view; later ones don't change it.</summary>
            public DateTime lastViewedTime;
        }

        readonly Dictionary<string, ItemExtraData> itemExtraData = [];
        bool onSavingDelay;

        /// <summary>An id that isn't in the published catalogue counts as viewable, as nothing speaks against it.</summary>
        public bool IsItemViewable(string? itemID, bool startViewTimer)
        {
            if (itemID is null) return false;
            if (ShowsEverything) return true;
            if (Now < itemExtraData.GetValueOrDefault(itemID)?.availableTime) return false;
            var expiry = GetItemExpiryTime(itemID, startViewTimer);
            if (expiry != NotSet && Now >= expiry) return false;
            return GetCatalogItem(itemID) is not { } item || !IsItemHidden(item);
        }

        /// <returns>The minimum date for an item that doesn't expire.</returns>
        public DateTime GetItemExpiryTime(string? itemID, bool startViewTimer)
        {
            // An item's time must not start before the player can see it.
            if (itemID is null || GetCatalogItem(itemID) is not { } item) return NotSet;
            var times = GetOrAddItemData(itemID);
            if (startViewTimer && Now > times.availableTime && (times.expiryTime == NotSet || Now < times.expiryTime))
                RecordViewedItem(itemID);
            return times.lastViewedTime != NotSet && item.CustomData.GetValueOrDefault("duration") is { Type: JTokenType.Integer } seconds
                ? times.lastViewedTime.AddSeconds((long)seconds)
                : times.expiryTime;
        }

        public void RecordViewedItem(string itemID)
        {
            var times = GetOrAddItemData(itemID);
            if (times.lastViewedTime != NotSet) return;
            times.lastViewedTime = Now;
            SaveBundleViewTimes().Forget();
        }

        public async Task SaveBundleViewTimes()
        {
            if (onSavingDelay) return;
            onSavingDelay = true;
            await Wait.Seconds(SaveDelaySeconds);
            onSavingDelay = false;
            var viewed = itemExtraData.Where(entry => entry.Value.lastViewedTime != NotSet);
            var times = new JObject(viewed.Select(entry => new JProperty(entry.Key, entry.Value.lastViewedTime)));
            await Server.UserData.SaveAsync(ViewTimesKey, times, UserDataStorageType.LargeAndModerate, "Bundle view times changed");
        }

        void ImportBundleViewTimes()
        {
            var downloaded = User.DownloadedUserData ?? throw new InvalidOperationException("Could not find downloaded user data!");
            if (downloaded.TryGetValue(ViewTimesKey, out var times)) TakeViewTimes(times);
        }

        void OnUserDataUpdate(JToken times)
        {
            TakeViewTimes(times);
            OverrideCatalog();
        }

        void TakeViewTimes(JToken times)
        {
            foreach (var (itemID, time) in times.ToObject<Dictionary<string, DateTime>>() ?? [])
                GetOrAddItemData(itemID).lastViewedTime = time;
        }

        /// <summary>A time that is missing from this pass's custom data keeps its value from an earlier pass.</summary>
        void StoreCatalogData(ICatalogItem item)
        {
            if (ReadTime(item, "expires", "expire") is { } expiry) GetOrAddItemData(item.ItemId).expiryTime = expiry;
            if (ReadTime(item, "act", "activates") is { } start) GetOrAddItemData(item.ItemId).availableTime = start;
        }

        static DateTime? ReadTime(ICatalogItem item, string key, string nameInLog)
        {
            if (item.CustomData.GetValueOrDefault(key) is not { Type: JTokenType.String or JTokenType.Date } value) return null;
            if (value.Type == JTokenType.Date) return (DateTime)value;
            if (TryParseTime((string?)value, out var time)) return time;
            Log.Error(LogCategory, $"Failed to parse {nameInLog} time: {value}");
            return NotSet;
        }

        ItemExtraData GetOrAddItemData(string itemID)
        {
            if (!itemExtraData.TryGetValue(itemID, out var times)) itemExtraData.Add(itemID, times = new());
            return times;
        }
    }
}
