using Newtonsoft.Json;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>When the player last gave each friend a life or asked for one, in Unix seconds. The server keeps it.</summary>
public sealed class GiftedLives
{
    [JsonProperty] readonly Dictionary<string, long> giftedTimestamps = [], requestedTimestamps = [];

    static IEnumerable<Notification> Gifts => Mail(NotificationType.ReceivedLifeFromFriend);

    /// <summary>Those that can be answered now.</summary>
    IEnumerable<Notification> Requests =>
        Mail(NotificationType.ReceivedLifeRequestFromFriend).Where(mail => !HasRecentlyGiftedLife(mail.GifterId));

    public bool HasRecentlyGiftedLife(IFriend _friend) => HasRecentlyGiftedLife(_friend.Id);

    public bool HasRecentlyGiftedLife(string _friendId) => IsRecent(giftedTimestamps, _friendId);

    public bool HasRecentlyRequestedGift(IFriend _friend) => IsRecent(requestedTimestamps, _friend.Id);

    public bool HasReceivedGift(IFriend _friend) => Gifts.Any(mail => mail.GifterId == _friend.Id);

    public bool HasReceivedGiftRequest(IFriend _friend) => Requests.Any(mail => mail.GifterId == _friend.Id);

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
