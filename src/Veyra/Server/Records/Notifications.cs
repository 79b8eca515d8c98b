using Larkspur.Events;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Veyra.Events;

namespace Veyra.Server;

/// <summary>The player's mail, and which letters to everybody have been cleared. The server keeps both.</summary>
public sealed class Notifications
{
    static List<Notification> globalNotifications = [];

    [JsonProperty] readonly List<Notification> notifications = [];
    [JsonProperty] readonly List<string> clearedGlobalNotifications = [];
    [JsonProperty] readonly MigrationData? migrationData;

    // These views are serialised too. "Replace" keeps the reader from filling the lists behind them a second time.
    [JsonProperty(ObjectCreationHandling = ObjectCreationHandling.Replace)]
    public IReadOnlyList<Notification> StandardNotifications => notifications;

    /// <summary>The compensation for a migrated save, until the player has seen it.</summary>
    [JsonProperty(ObjectCreationHandling = ObjectCreationHandling.Replace)]
    public MigrationData? MigrationData => migrationData;

    [JsonProperty(ObjectCreationHandling = ObjectCreationHandling.Replace)]
    public IEnumerable<Notification> GlobalNotifications => globalNotifications
        .Where(mail => !clearedGlobalNotifications.Contains(mail.GUID) && mail.Expires > ServerService.Server.ServerTimeUTCNow);

    /// <summary>Everything except gifts and requests, which appear in the list of friends.</summary>
    [JsonProperty(ObjectCreationHandling = ObjectCreationHandling.Replace)]
    public IEnumerable<Notification> MailboxNotifications => GlobalNotifications.Concat(notifications.Where(mail =>
        mail.Type is not (NotificationType.ReceivedLifeFromFriend or NotificationType.ReceivedLifeRequestFromFriend)));

    [ProgramLoad]
    static void Init() => globalNotifications = [];

    public static void LoadGlobalNotifications(JToken titleDataEntry) =>
        globalNotifications = titleDataEntry.ToObject<List<Notification>>() ?? [];

    /// <summary>Removes an entry from the mailbox, and makes the server pay its reward. It stays removed here even if that fails.</summary>
    public async Task ClearNotification(Notification notification)
    {
        if (string.IsNullOrEmpty(notification.GUID)) notifications.Remove(notification);
        else clearedGlobalNotifications.Add(notification.GUID);
        await ServerService.User.RunGenericUpdateServerScript("Entity-ClearNotification", new()
        {
            ["notification"] = JObject.FromObject(notification),
            ["titleDataVersion"] = ServerService.Server.ServerSettingsVersion,
            ["catalogVersion"] = ServerService.Server.CatalogVersion,
        });
        EventManager.Fire(this, new UserDataUpdatedEvent());
    }
}

public enum NotificationType { ReceivedLifeFromFriend = 1, MessageOnly = 2, Reward = 3, ReceivedLifeRequestFromFriend = 4 }

/// <summary>One piece of mail.</summary>
public sealed class Notification
{
    /// <summary>A text that isn't in the tables, in one language.</summary>
    public record struct CustomLocText(string Language, string Text);

    const int DaysShown = 3;

    /// <summary>Only mail to everybody has one.</summary>
    [JsonProperty] public string GUID { get; private set; } = "";

    [JsonProperty] public NotificationType Type { get; private set; }

    /// <summary>The text id of the title; <see cref="Message"/> is that of the body.</summary>
    [JsonProperty] public string LocId { get; private set; } = "";

    [JsonProperty] public string Message { get; private set; } = "";
    [JsonProperty] public CustomLocText[] CustomTitle { get; private set; } = [];
    [JsonProperty] public CustomLocText[] CustomMessage { get; private set; } = [];
    [JsonProperty] public DateTime Received { get; private set; } = Clock.UtcNow;
    [JsonProperty] public DateTime Expires { get; private set; } = Clock.UtcNow.AddDays(DaysShown);

    /// <summary>The "GifterId" of a gift or a request; the members of a reward.</summary>
    [JsonProperty] public JObject Data { get; private set; } = [];

    internal string GifterId => (string?)Data["GifterId"] ?? "";
}

/// <summary>What the server gave when it migrated an old save.</summary>
public sealed class MigrationData
{
    public int GrantedCredits, GrantedCash, GrantedLivesHours;
    public Notification.CustomLocText? CustomTitle;
    public string? TitleLocId;
    public Notification.CustomLocText? CustomBody;
    public string? BodyLocId;
}
