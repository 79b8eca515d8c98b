using Newtonsoft.Json;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>When the player last gave each friend a life or asked for one, in Unix seconds. The server keeps it.</summary>
public sealed class GiftedLives
{
    [JsonProperty] readonly Dictionary<string, long> giftedTimestamps = [], requestedTimestamps = [];

    static IEnumerable<Notification> Gifts => Mail(NotificationType.ReceivedLifeFromFriend);

    /// <summary>The requests that can be answered now.</summary>
    IEnumerable<Notification> Requests =>
        Mail(NotificationType.ReceivedLifeRequestFromFriend).Where(mail => !HasRecentlyGiftedLife(mail.GifterId));

    public bool HasRecentlyGiftedLife(IFriend friend) => HasRecentlyGiftedLife(friend.Id);

    public bool HasRecentlyGiftedLife(string friendId) => IsRecent(giftedTimestamps, friendId);

    public bool HasRecentlyRequestedGift(IFriend friend) => IsRecent(requestedTimestamps, friend.Id);

    public bool HasReceivedGift(IFriend friend) => Gifts.Any(mail => mail.GifterId == friend.Id);

    public bool HasReceivedGiftRequest(IFriend friend) => Requests.Any(mail => mail.GifterId == friend.Id);

    public int TotalPendingGifts() => Gifts.Count();

    public int TotalPendingGiftRequests() => Requests.Count();

    static IEnumerable<Notification> Mail(NotificationType type) =>
        ServerService.User.Notifications.StandardNotifications.Where(mail => mail.Type == type);

    static bool IsRecent(Dictionary<string, long> moments, string friendId)
    {
        if (!moments.TryGetValue(friendId, out long moment)) return false;
        double secondsAgo = (ServerService.Server.ServerTimeUTCNow - DateTime.UnixEpoch).TotalSeconds - moment;
        return secondsAgo < VeyraServerSettings.Settings.LivesSettings.GiftLifeToFriendRechargeTime;
    }
}
