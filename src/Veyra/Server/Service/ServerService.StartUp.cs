using Backend.Client;
using Backend.Transport;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Logging;
using Larkspur.UIPanels;
using Larkspur.Versioning;
using Newtonsoft.Json;
using Veyra.Analytics;
using Veyra.Core;
using Veyra.Events;
using static Veyra.Core.AsyncCall;

namespace Veyra.Server;

// Start-up: loads the player's record, the settings and the catalogue.
[DependsOn(typeof(SocialLoginService), typeof(AppleSignInService), typeof(IAnalyticsListenerService))]
public sealed partial class ServerService : IServiceAsync, ILoadingScreenService
{
    /// <summary>A device with less memory has no room for long logs.</summary>
    const int MegabytesForVerboseLogs = 1792;

    /// <summary>Null until it has been loaded.</summary>
    public BackendDataCache? DataCache { get; private set; }

    public string EssentialsLoadingMessage { get; private set; } = "Logging in...";
    public string FinalLoadingMessage => "";
    public string LoadingScreenMessage => ServerConnection.IsEmbedded ? "" : "Logging in...";
    public float PercentComplete => 0;

    public async Task InitEssentials()
    {
        instance = this;
        if (Device.MemoryMegabytes < MegabytesForVerboseLogs) LoggingSettings.DisableVerboseLogging();
        double start = Clock.RealTimeSinceStart;
        EventManager.Fire(this, new ServerInitStartEvent());
        await InitialiseServer();
        EventManager.Fire(this, new ServerInitCompleteEvent { InitTime = (float)(Clock.RealTimeSinceStart - start) });
        if (VeyraServerSettings.Settings.SendMobileSdkTestError) RaiseTestError().Forget();
    }

    public Task InitFinal()
    {
        EngineLog.Written += Application_logMessageReceived;
        Server.InitFinal();
        if (catalogItems is null) throw new InvalidOperationException("Failed to load item catalog");
        if (!CurrentBundleVersion.IsDebugBuild && !VeyraServerSettings.Settings.DebugToolsEnabled) LoggingSettings.DisableVerboseLogging();
        return Task.CompletedTask;
    }

    async Task InitialiseServer()
    {
        string mode = ServerConnection.IsEmbedded ? "Embedded" : "Hosted";
        Log.Info(nameof(ServerService), $"Veyra {CurrentBundleVersion.Version} :: App Mode - Production :: Server Mode - {mode}");
        server = new BackendServerAdapter(ReloginUserAfterTokenExpiry);
        await Insist(Connect);
        if (ServerConnection.RestoredFrom is { } closed) await Tell(new LocStruct("Save_Restored", [$"{closed:yyyy-MM-dd HH:mm}"]));
        await Insist(() => PerformInitialLogin());

        EssentialsLoadingMessage = "Loading Server Settings...";
        await Insist(() => Task.WhenAll(FetchRecord(default), LoadCachedData()));
        VeyraServerSettings.UpdateSettings(ReadSettings());
        HookTelemetryEvents();
        if (TitleData.TryGetValue("GlobalNotifications", out var mail)) Notifications.LoadGlobalNotifications(mail);

        if (User.UserData.NewUser || User.CoreData.IsNewData) await SetUpNewUser();
        else if (User.CoreData.SaveVersion != UserCoreData.SaveDataVersion) await MigrateUserSaveData();
    }

    /// <summary>The game can't run without the server, so the player is asked to retry for as long as it takes.</summary>
    static Task Insist(Func<Task> call, bool catchAllErrors = true) =>
        TryAllowRetry(call, FailureTexts.ServerSilent, FailureTexts.NotReached, LoadingScreenType.None, catchAllErrors: catchAllErrors);

    static async Task Connect()
    {
        try { await Server.Initialise(); }
        catch (VersionException)
        {
            await Service.Get<UIPanelService>().GetPopup(UIPopupIds.UpdateRequired).ShowPopupAsync();
            await Quit();
        }
    }

    async Task LoadCachedData()
    {
        var cache = new BackendDataCache();
        await cache.LoadCachedData(Server.CatalogVersion, Server.TitleData.GetAllLoadKeys());
        string prefix = Server.ServerSettingsVersion + "_";
        titleData = cache.TitleDataCache.Where(entry => entry.Value.data != null)
            .ToDictionary(entry => entry.Key.StartsWith(prefix) ? entry.Key[prefix.Length..] : entry.Key, entry => entry.Value.data!);
        if (cache.CatalogCache.data is { } catalog)
            catalogItems = [.. (catalog.ToObject<List<CatalogItem>>(Wire.Serializer) ?? []).Select(item => new BackendCatalogItem(item))];
        DataCache = cache;
    }

    static VeyraServerSettings ReadSettings()
    {
        try
        {
            var settings = new VeyraServerSettings();
            JsonSerializer.CreateDefault().Populate(TitleData["ServerSettings"].CreateReader(), settings);
            return settings;
        }
        catch (Exception error)
        {
            throw new InvalidOperationException("Unable to retrieve general settings from title data: " + error.Message, error);
        }
    }

    async Task SetUpNewUser()
    {
        EssentialsLoadingMessage = "Running first time user script";
        await Insist(() => User.RunCoreDataUpdateServerScript("Entity-NewUserSetup", new() { ["deviceId"] = ServerConnection.DeviceId }),
            catchAllErrors: false);
        await User.CheckIfDeveloperUser();
    }

    /// <summary>Converts the core data to this program's format, even from a newer one.</summary>
    public static async Task MigrateUserSaveData()
    {
        const int current = UserCoreData.SaveDataVersion;
        int old = User.CoreData.SaveVersion;
        Log.Info(nameof(ServerService), $"User save data version {old} is out of date, current version {current}. Attempting to migrate.");
        if (old < 2) User.ResetCoreData();
        else if (old == 2) await TrySaveProgress(MigrateFromVersion2, LoadingScreenType.None);
        else
            Log.Error(nameof(ServerService),
                $"No migration script found to migrate user save data from version {old} to {current}. Updating anyway.");
        User.CoreData.SaveVersion = current;
        await TrySaveProgress(() => User.SaveCoreDataAsync("Migrate User Data"), LoadingScreenType.None);
        Log.Info(nameof(ServerService), $"Data migrated from {old} to {current}");

        static Task MigrateFromVersion2() =>
            User.RunGenericUpdateServerScript("Entity-MigrateDataV2", new() { ["storyChapter"] = User.CurrentMainStoryChapter });
    }

    static async Task RaiseTestError()
    {
        const string message = "This is a test error of the mobile SDK.";
        await Wait.Milliseconds(1);
        AnalyticsManager.ReportException(new InvalidOperationException(message));
        throw new InvalidOperationException(message);
    }
}
