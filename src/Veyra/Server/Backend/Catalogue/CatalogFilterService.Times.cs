using Larkspur.Logging;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

// When items are on show: from their "act" until their "expires", or for their "duration" in seconds from the player's first view.
public partial class ServerService
{
    public sealed partial class CatalogFilterService
    {
        /// <summary>No item: its first view is the player's first visit to the store.</summary>
        public const string StoreViewedItemId = "FakeItem_StoreViewed";

        const string ViewTimesKey = "BundleViewTimes", ViewTimesAnswerKey = "BundleViewTimesUserData";

        /// <summary>First views within this time go out in one save.</summary>
        const float SaveDelaySeconds = 5;

        static readonly DateTime NotSet = DateTime.MinValue;

        sealed class ItemExtraData
        {
            public DateTime expiryTime, availableTime;

            /// <summary>Of the first view; later ones don't move it.</summary>
            public DateTime lastViewedTime;
        }

        readonly Dictionary<string, ItemExtraData> itemExtraData = [];
        bool onSavingDelay;

        /// <summary>An id that the published catalogue doesn't hold is viewable: nothing is known against it.</summary>
        public bool IsItemViewable(string? _itemID, bool _startViewTimer)
        {
            if (_itemID is null) return false;
            if (ShowsEverything) return true;
            if (Now < itemExtraData.GetValueOrDefault(_itemID)?.availableTime) return false;
            var expiry = GetItemExpiryTime(_itemID, _startViewTimer);
            if (expiry != NotSet && Now >= expiry) return false;
            return GetCatalogItem(_itemID) is not { } item || !IsItemHidden(item);
        }

        /// <returns>The minimum date for an item that doesn't expire.</returns>
        public DateTime GetItemExpiryTime(string? _itemID, bool _startViewTimer)
        {
            // An item that the player can't see yet must not use up its time on show.
            if (_itemID is null || GetCatalogItem(_itemID) is not { } item) return NotSet;
            var times = GetOrAddItemData(_itemID);
            if (_startViewTimer && Now > times.availableTime && (times.expiryTime == NotSet || Now < times.expiryTime))
                RecordViewedItem(_itemID);
            return times.lastViewedTime != NotSet && item.CustomData.GetValueOrDefault("duration") is { Type: JTokenType.Integer } seconds
                ? times.lastViewedTime.AddSeconds((long)seconds)
                : times.expiryTime;
        }

        public void RecordViewedItem(string _itemID)
        {
            var times = GetOrAddItemData(_itemID);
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

        void OnUserDataUpdate(JToken _times)
        {
            TakeViewTimes(_times);
            OverrideCatalog();
        }

        void TakeViewTimes(JToken _times)
        {
            foreach (var (itemID, time) in _times.ToObject<Dictionary<string, DateTime>>() ?? [])
                GetOrAddItemData(itemID).lastViewedTime = time;
        }

        /// <summary>A time that this pass's custom data don't name stays as an earlier pass left it.</summary>
        void StoreCatalogData(ICatalogItem _item)
        {
            if (ReadTime(_item, "expires", "expire") is { } expiry) GetOrAddItemData(_item.ItemId).expiryTime = expiry;
            if (ReadTime(_item, "act", "activates") is { } start) GetOrAddItemData(_item.ItemId).availableTime = start;
        }

        static DateTime? ReadTime(ICatalogItem _item, string _key, string _nameInLog)
        {
            if (_item.CustomData.GetValueOrDefault(_key) is not { Type: JTokenType.String or JTokenType.Date } value) return null;
            if (value.Type == JTokenType.Date) return (DateTime)value;
            if (TryParseTime((string?)value, out var time)) return time;
            Log.Error(LogCategory, $"Failed to parse {_nameInLog} time: {value}");
            return NotSet;
        }

        ItemExtraData GetOrAddItemData(string _itemID)
        {
            if (!itemExtraData.TryGetValue(_itemID, out var times)) itemExtraData.Add(_itemID, times = new());
            return times;
        }
    }
}
