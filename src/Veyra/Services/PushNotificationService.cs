using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Logging;
using Veyra.Analytics;
using Veyra.Events;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.Services;

/// <summary>A reminder, as passed to the device.</summary>
/// <param name="Id">Returned when the game is opened from the reminder.</param>
/// <param name="FireTime">In the device's local time.</param>
public sealed record LocalNotification(
    string Id, string Text, DateTime FireTime, int Badge = 0, TimeSpan? RepeatInterval = null, string Title = "");

/// <summary>The device's reminders while the game is closed. A desktop has none, so this one only keeps a list.</summary>
public class NotificationCentre
{
    readonly List<LocalNotification> scheduled = [];

    public IReadOnlyList<LocalNotification> Scheduled => scheduled;

    /// <summary>The one that last opened the game.</summary>
    public virtual LocalNotification? LastOpened => null;

    public virtual void Schedule(LocalNotification notification) => scheduled.Add(notification);

    public virtual void CancelAll() => scheduled.Clear();
}

/// <summary>Reschedules all reminders whenever the player leaves the game.</summary>
[DependsOn(typeof(ServerService), typeof(PushMessagingService), typeof(IStoreDailyRewardService), typeof(PlayerSessionService))]
public sealed class PushNotificationService : IServiceAsync
{
    const string LivesRechargedLocId = "PushNotification_LivesFullyRecharged_", NewDailyRewardLocId = "PushNotification_NewDailyReward_";
    const string ContinueChapterLocId = "PushNotification_Chapter";
    const int MostLivesToRemind = 2, MostTextVariants = 100;

    static readonly TimeSpan StoryHour = TimeSpan.FromHours(19), LeastRest = TimeSpan.FromHours(6);

    /// <summary>Raised so that other services can schedule theirs.</summary>
    public event Action? OnCreateNotifications;

    public string EssentialsLoadingMessage => "Registering Push Notifications";
    public string FinalLoadingMessage => "";

    public bool NotificationsEnabled => true;

    public NotificationCentre Centre { get; set; } = new();

    public async Task InitEssentials()
    {
        if (Service.Get<PushMessagingService>().DeviceToken is not { Length: > 0 } token) return;
        try { await ServerService.Server.Authentication.RegisterPushNotifcations(token); }
        catch (Exception error) { EngineLog.Error($"Failed to initialise push notifications: {error}"); }
    }

    public Task InitFinal()
    {
        var session = Service.Get<PlayerSessionService>();
        session.AppGainedFocus += CheckOnOpenNotification;
        session.AppLostFocus += UpdateScheduledNotifications;
        CheckOnOpenNotification();
        return Task.CompletedTask;
    }

    public void ClearAllScheduledNotifications() => Centre.CancelAll();

    public void UpdateScheduledNotifications()
    {
        if (!ServerService.UserLoggedIn) return;
        ClearAllScheduledNotifications();
        var (user, gift) = (ServerService.User, Service.Get<IStoreDailyRewardService>());
        if (user.CoreData.Lives is { Recharging: true, CurrentLives: <= MostLivesToRemind } lives)
            ScheduleAnyOf(LivesRechargedLocId, "lives_recharged", Clock.LocalNow + lives.TimeUntilFullyRecharged);
        if (!gift.DailyRewardAvailable)
            ScheduleAnyOf(NewDailyRewardLocId, "store_daily_reward_recharged", gift.DailyRewardRechargeTime.ToLocalTime(), badge: true);
        ScheduleAnyOf($"{ContinueChapterLocId}{user.Narrative.DefaultNarBranch.StoryChapter}_",
            "narrative_waiting", NextStoryTime(Clock.LocalNow));
        OnCreateNotifications?.Invoke();
    }

    /// <param name="triggerTime">In the device's local time.</param>
    public void ScheduleNotification(
        string notificationId, DateTime triggerTime, LocID content, bool showAppIconBadge, TimeSpan? repeatInterval = null)
    {
        var status = LocManager.TryGetTextViaLocHashID(content, out string text);
        if (status != LocManager.LocStatus.Success)
        {
            EngineLog.Error($"Unable to get loc string for id {content.locId}, status: {status}");
            return;
        }
        EngineLog.Info($"Scheduling push notification for {triggerTime}: {text}");
        Centre.Schedule(new(notificationId, text, triggerTime, showAppIconBadge ? 1 : 0, repeatInterval));
    }

    /// <summary>Picks one of the texts that are numbered from 0 after a prefix.</summary>
    public static bool TrySelectRandomLocId(string locIdPrefix, out LocID locId)
    {
        static bool HasText(LocID id) => LocManager.TryGetTextViaLocHashID(id, out _) == LocManager.LocStatus.Success;
        var candidates = Enumerable.Range(0, MostTextVariants).Select(number => new LocID(locIdPrefix + number))
            .TakeWhile(HasText).ToList();
        if (candidates.Count == 0) EngineLog.Warning($"Failed to find loc id for prefix: {locIdPrefix}");
        locId = candidates.Count > 0 ? candidates[Chance.Range(0, candidates.Count)] : new();
        return candidates.Count > 0;
    }

    /// <summary>The next evening that isn't too soon.</summary>
    internal static DateTime NextStoryTime(DateTime now) =>
        now.Date + StoryHour - now < LeastRest ? now.Date.AddDays(1) + StoryHour : now.Date + StoryHour;

    void ScheduleAnyOf(string textPrefix, string id, DateTime time, bool badge = false)
    {
        if (TrySelectRandomLocId(textPrefix, out var text)) ScheduleNotification(id, time, text, badge);
    }

    void CheckOnOpenNotification()
    {
        if (Centre.LastOpened is not { } opened) return;
        Log.Info(nameof(PushNotificationService),
            $"Open on notification detected, id: {opened.Id}, title: {opened.Title}, message: {opened.Text}");
        if (Array.Find([opened.Id, opened.Title, opened.Text], name => name.Length > 0) is { } id)
            EventManager.Fire(this, new PushNotificationOpenedEvent { PushNotificationId = id });
    }
}

/// <summary>How a device receives push messages.</summary>
public interface IPushMessaging
{
    event Action<string> TokenReceived;

    /// <summary>Passes the sender.</summary>
    event Action<string> MessageReceived;

    Task<string> GetTokenAsync();
}

/// <summary>Keeps the token for sending messages to this device.</summary>
[DependsOn(typeof(IAnalyticsInitService))]
public sealed class PushMessagingService : IServiceAsync
{
    /// <summary>A desktop has none.</summary>
    public static IPushMessaging? Platform { get; set; }

    public string EssentialsLoadingMessage => "Setting up messaging";
    public string FinalLoadingMessage => "";

    public string? DeviceToken { get; set; }

    public async Task InitEssentials()
    {
        if (Platform is not { } platform) return;
        platform.TokenReceived += KeepToken;
        platform.MessageReceived += sender => EngineLog.Info($"Received a new message from: {sender}");
        try { KeepToken(await platform.GetTokenAsync()); }
        catch (Exception error) { EngineLog.Exception(error); }
    }

    public Task InitFinal() => Task.CompletedTask;

    void KeepToken(string token)
    {
        DeviceToken = token;
        EngineLog.Info("Received a device token");
    }
}
