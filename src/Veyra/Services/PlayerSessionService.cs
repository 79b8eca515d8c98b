using System.Globalization;
using Larkspur.GameFramework;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>Reports when the player comes and goes, remembers how long they were away, and adds up the time played.</summary>
[DependsOn(typeof(ServerService))]
public sealed class PlayerSessionService : Component, IServiceStandard, IPlayerSessionService
{
    const string LastLoginKey = "_LastLoginTime", TimePattern = "dd-MM-yyyy HH:mm:ss";

    DateTime openedAppTime;

    /// <summary>Time that the record's single precision can't hold yet: after some days of play, one frame changes nothing.</summary>
    double uncountedSeconds;

    public event Action? AppGainedFocus, AppLostFocus, AppQuit;

    /// <summary>Whether a session has ended on this device before.</summary>
    public static bool HasPlayedHere => Preferences.Has(LastLoginKey);

    public TimeSpan CurrentSessionTime => Clock.LocalNow - openedAppTime;

    /// <summary>How long the player was away, by the server's clock; nothing at the first start.</summary>
    [NotAuthored] public TimeSpan TimeSinceLastLogin { get; set; }

    public void InitEssentials() => BeginSession();

    public void InitFinal() { }

    public void UpdateTimeSinceLastLogin()
    {
        string? noted = Preferences.GetText(LastLoginKey);
        TimeSinceLastLogin = DateTime.TryParseExact(noted, TimePattern, CultureInfo.InvariantCulture, default, out var left)
            ? ServerService.ServerTimeUTCNow - left
            : TimeSpan.Zero;
    }

    protected override void Update()
    {
        if (!ServerService.UserLoggedIn) return;
        var record = ServerService.User.CoreData;
        double total = record.PlayTime + uncountedSeconds + Clock.UnscaledDeltaTime;
        record.PlayTime = (float)total;
        uncountedSeconds = total - record.PlayTime;
    }

    protected override void OnApplicationFocus(bool hasFocus)
    {
        if (!ServerService.Ready) return;
        if (hasFocus) BeginSession(); else NoteLeaving();
        (hasFocus ? AppGainedFocus : AppLostFocus)?.Invoke();
    }

    /// <summary>A window may be closed without losing the focus first.</summary>
    protected override void OnApplicationQuit()
    {
        if (ServerService.Ready) NoteLeaving();
        AppQuit?.Invoke();
    }

    void BeginSession()
    {
        UpdateTimeSinceLastLogin();
        openedAppTime = Clock.LocalNow;
    }

    static void NoteLeaving() =>
        Preferences.SetText(LastLoginKey, ServerService.ServerTimeUTCNow.ToString(TimePattern, CultureInfo.InvariantCulture));
}
