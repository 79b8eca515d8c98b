using System.Globalization;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.Scripts;

public sealed class UserDataEmbeddedScriptInterface : IEmbeddedScriptInterface
{
    public string InterfaceName => "userData";

    /// <summary>The next level to play.</summary>
    public int Match3Level => User.CoreData.Match3Level;

    public int Stars => User.Currency.Stars;
    public int Coins => User.Currency.Coins;
    public int CoinTokens => User.Currency.CoinTokens;

    /// <summary>The current chapter of the main story.</summary>
    public int NarrativeChapter => User.CurrentMainStoryChapter;

    public bool HasCompletedFirstPrologueTask => !User.IsNewUser;

    /// <summary>Seconds since the account was created.</summary>
    public int TimeSinceInstall => (int)(ServerService.ServerTimeUTCNow - User.UserData.Created).TotalSeconds;

    public bool DisableDailyRewardTimer => User.DevData.DisableDailyRewardTimer;

    static User User => ServerService.User;
}

public sealed class FSMEmbeddedScriptInterface : IEmbeddedScriptInterface
{
    public string InterfaceName => "fsm";

    public string? CurrentState => GameFSM.FSM.CurrentState?.Name;

    public Task ChangeState(string newState) => GameFSM.FSM.ChangeStateAsync(newState);
}

public sealed class SocialEmbeddedScriptInterface : IEmbeddedScriptInterface
{
    public string InterfaceName => "social";

    public bool LoggedInWithFacebook => Service.Get<ServerService>().SocialLinkedAccountLoggedIn;
    public bool LoggedInWithApple => Service.Get<ServerService>().AppleLinkedAccountLoggedIn;
    public bool LoggedInWithSocialAccount => LoggedInWithFacebook || LoggedInWithApple;
    public bool FacebookLoginEnabled => VeyraServerSettings.Settings.SocialSettings.FacebookLoginEnabled;
    public bool MailboxEnabled => VeyraServerSettings.Settings.SocialSettings.MailboxEnabled;
    public bool HasSocialNotifications => Gifts.TotalPendingGifts() > 0 || Gifts.TotalPendingGiftRequests() > 0;
    public bool HasMailboxNotifications => ServerService.User.Notifications.MailboxNotifications.Any();

    static GiftedLives Gifts => ServerService.User.GiftedLives;
}

/// <summary>Logging, values stored on this device, cooldowns by the server's clock, and remote config values.</summary>
public sealed class UtilitiesEmbeddedScriptInterface : IEmbeddedScriptInterface
{
    const string KeyPrefix = "_script_", TimePattern = "yyyy-MM-dd hh:mm:ss tt";

    public string InterfaceName => "utilities";

    public void Log(string msg) => EngineLog.Info(msg);

    /// <summary>Does nothing, so that scripts can keep their tracing.</summary>
    public void LogVerbose(string msg) { }

    public void Save(string key, string value)
    {
        Preferences.SetText(KeyPrefix + key, value ?? "");
        Preferences.Save();
    }

    public string Load(string key) => Preferences.GetText(KeyPrefix + key);

    public void SaveCurrentTimestamp(string key) =>
        Save(key, ServerService.ServerTimeUTCNow.ToString(TimePattern, CultureInfo.InvariantCulture));

    /// <summary>0 if the text isn't a timestamp.</summary>
    public int GetSecondsAgo(string pastTimestamp) =>
        DateTime.TryParseExact(pastTimestamp, TimePattern, CultureInfo.InvariantCulture, default, out var then)
            ? (int)(ServerService.ServerTimeUTCNow - then).TotalSeconds
            : 0;

    /// <summary>Whether the cooldown is over. If it is, it restarts.</summary>
    public bool CheckCooldown(string key, int cooldownSeconds)
    {
        bool isRunning = Load(key) is var last && !string.IsNullOrWhiteSpace(last)
            && GetSecondsAgo(last) is >= 0 and var seconds && seconds < cooldownSeconds;     // not one from a clock that was ahead
        if (isRunning) return false;
        SaveCurrentTimestamp(key);
        return true;
    }

    public string GetABValue(string key) => RemoteValue(key).ToString();

    public bool GetABBool(string key) => RemoteValue(key).BooleanValue;

    static RemoteConfigValue RemoteValue(string key) => Service.Get<IRemoteConfigService>().ConfigValues.GetValueOrDefault(key);
}
