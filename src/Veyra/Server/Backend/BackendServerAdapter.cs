using System.Text;
using Backend.Client;
using Backend.Transport;
using Larkspur.GameFramework;
using Larkspur.Versioning;
using Newtonsoft.Json.Linq;
using Veyra.Core;

namespace Veyra.Server;

/// <summary>The game's connection to the server: logs in, selects the content for this version, and keeps the server's time.</summary>
public sealed class BackendServerAdapter : IServerInterface
{
    const string FakeTimeKey = "FakeDebugTimeHours";

    /// <summary>A computer that has just woken up may not have a network yet.</summary>
    const double SecondsBetweenQuestions = 10;

    static readonly TimeSpan SleepNoticed = TimeSpan.FromSeconds(30);

    static ClientAPI? clientAPI;
    static EventsAPI? eventsAPI;
    static CloudScriptAPI? cloudScriptAPI;
    static DataAPI? dataAPI;
    static GroupsAPI? groupsAPI;

    readonly BackendAuthenticationAdapter authentication;

    /// <summary>The server's time when this program started; null until the server has answered.</summary>
    DateTime? serverStartTimeUTC;

    /// <summary>The device's time at that moment. Unlike the program's own clock, it keeps running while the computer sleeps.</summary>
    DateTime deviceStartTimeUTC;

    double timeAskedAt;

    /// <param name="reloginCallback">Logs the player in again when the token has expired.</param>
    public BackendServerAdapter(Func<CancellationToken, Task> reloginCallback)
    {
        authentication = new(this, reloginCallback);
        Inventory = new BackendInventoryAdapter(this);
        UserData = new BackendUserDataAdapter(this);
        Social = new BackendSocialAdapter(this);
        TitleData = new BackendTitleDataAdapter(this);
        ServerScript = new BackendServerScriptAdapter(this);
    }

    public static ClientAPI ClientAPI => Existing(clientAPI);
    public static EventsAPI EventsAPI => Existing(eventsAPI);
    public static CloudScriptAPI CloudScriptAPI => Existing(cloudScriptAPI);
    public static DataAPI DataAPI => Existing(dataAPI);
    public static GroupsAPI GroupsAPI => Existing(groupsAPI, "Group");

    public static BackendVersionLookup BackendVersion { get; set; } = new();

    /// <summary>Makes cloud functions and saves take turns, so that neither overwrites what the other has just done.</summary>
    public static MainThreadLock UpdateBackendDataLock { get; private set; } = new();

    /// <summary>How many hours a developer has put the clock forward.</summary>
    public static int FakeTimeHours
    {
        get => Preferences.GetInt(FakeTimeKey);
        set => Preferences.SetInt(FakeTimeKey, value);
    }

    /// <summary><see cref="FakeTimeHours"/> for those who may use debug tools, and 0 for all others.</summary>
    internal static int ExtraHours => FakeTimeHours is var hours and not 0 && DebugToolsAllowed ? hours : 0;

    static DateTime DeviceStartTime => Clock.UtcNow.AddSeconds(-Clock.RealTimeSinceStart);

    static bool DebugToolsAllowed => CurrentBundleVersion.IsDebugBuild
        || VeyraServerSettings.SettingsLoaded && VeyraServerSettings.Settings.DebugToolsEnabled
        || Service.TryGet<IServerService>() is { UserLoggedIn: true, User.IsDevUser: true };

    /// <summary>Uses the defaults until the settings have been loaded.</summary>
    internal static BackendLoggingSettings Logging =>
        VeyraServerSettings.SettingsLoaded ? VeyraServerSettings.Settings.BackendLoggingSettings : new();

    public IAuthenticationInterface Authentication => authentication;
    public IInventoryInterface Inventory { get; }
    public IUserDataInterface UserData { get; }
    public ITitleDataInterface TitleData { get; }
    public ISocialInterface Social { get; }
    public IServerScriptInterface ServerScript { get; }

    public int SCPurchasableModifierIndex { get; private set; }

    public DateTime ServerTimeUTCNow => ServerTimeUTCNowNoDebug.AddHours(ExtraHours);

    public DateTime ServerTimeUTCNowNoDebug
    {
        get
        {
            if (serverStartTimeUTC is null) return Clock.UtcNow;
            bool hasSlept = (DeviceStartTime - deviceStartTimeUTC).Duration() > SleepNoticed;
            if (hasSlept && Clock.UnscaledTime - timeAskedAt >= SecondsBetweenQuestions) UpdateServerUTCTime();
            return serverStartTimeUTC.Value.AddSeconds(Clock.RealTimeSinceStart);
        }
    }

    public string ServerSettingsVersion => BackendVersion.TitleDataVersion.VersionString ?? "";

    public string CatalogVersion => BackendVersion.CatalogVersion;

    [ProgramLoad]
    static void Init()
    {
        (clientAPI, eventsAPI, cloudScriptAPI, dataAPI, groupsAPI) = (null, null, null, null, null);
        (BackendVersion, UpdateBackendDataLock) = (new(), new());
    }

    /// <exception cref="VersionException">The server has nothing for this version of the game.</exception>
    public async Task Initialise()
    {
        clientAPI ??= new(ServerConnection.Settings with { TitleId = BackendTitleId.TitleId });
        await Authentication.LoginAnonymous(ServerConnection.DeviceId);

        // Every later login updates the same context, so these stay valid for the whole run.
        var (settings, context) = (clientAPI.Settings, clientAPI.Context);
        (eventsAPI, cloudScriptAPI) = (new(settings, context), new(settings, context));
        (dataAPI, groupsAPI) = (new(settings, context), new(settings, context));

        string versions = Verified(await clientAPI.GetTitleDataAsync("Versions")).Data.Values.First();
        BackendVersion = new((JArray)Wire.Parse(versions));
        EngineLog.Info(BackendVersion.ToString());

        // An embedded server follows this device's clock, through sleep and changes of date, and so does the game.
        if (!ServerConnection.IsEmbedded) UpdateServerUTCTime();
        BackendRateLimiter.RateLimiterEnabled = !ServerConnection.IsEmbedded;
    }

    public void InitFinal() => SCPurchasableModifierIndex = Service.Get<IServerService>().SCPurchasableModifierIndex;

    /// <summary>Logs in again if the token has expired.</summary>
    public Task VerifyLoggedIn() => authentication.VerifyLoggedIn(CancellationToken.None);

    /// <summary>Asks the server for its time, and doesn't wait for the answer.</summary>
    public void UpdateServerUTCTime() => FetchServerTime().Forget();

    async Task FetchServerTime()
    {
        timeAskedAt = Clock.UnscaledTime;
        try
        {
            if (clientAPI != null && await clientAPI.GetTimeAsync() is { Result.Time: var time })
                (serverStartTimeUTC, deviceStartTimeUTC) = (time.AddSeconds(-Clock.RealTimeSinceStart), DeviceStartTime);
        }
        catch (HttpRequestException) { }            // the device's clock is still used instead
    }

    /// <summary>Returns the result of a call. An error is logged and thrown.</summary>
    internal static T Verified<T>(ApiAnswer<T> answer, bool logError = true) where T : class
    {
        VerifyBackendError(answer, answer.Request, logError);
        return answer.Result!;
    }

    /// <inheritdoc cref="VerifyBackendError(ApiError, ApiRequest, bool)"/>
    public static void VerifyBackendError(ApiAnswer result, ApiRequest? request, bool logError) =>
        VerifyBackendError(result.Error, request, logError);

    /// <exception cref="BackendAPIException">There is an error. Its message tells callers whether to retry.</exception>
    public static void VerifyBackendError(ApiError? error, ApiRequest? request, bool logError)
    {
        if (error is null) return;
        var message = new StringBuilder($"Backend return with code: {error.HttpCode}, status= {error.HttpStatus}. {error.Code}\n");
        message.Append($"{error.Message}\nError Report: {error.Report}\n");
        if (request is FunctionRequest function)
        {
            message.Append($"Function: {function.FunctionName}\n");
            if (function.Parameter?.ToText() is { } parameters && parameters.Length <= Logging.MaxCloudscriptErrorParameterSize)
                message.Append($"Parameters: {LogSecrets.Hide(parameters)}\n");
        }
        if (logError) EngineLog.Error(message.ToString());
        throw new BackendAPIException(message.ToString());
    }

    static T Existing<T>(T? api, string name = "Client") where T : Api =>
        api ?? throw new InvalidOperationException($"Backend {name} API has not been initialised");
}

public static class BackendTitleId
{
    /// <summary>Identifies the game to its server.</summary>
    public const string TitleId = "VEYRA";
}
