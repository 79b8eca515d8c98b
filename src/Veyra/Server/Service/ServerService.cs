using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Newtonsoft.Json.Linq;
using Veyra.Events;
using Veyra.Store;

namespace Veyra.Server;

/// <summary>Access to the server, the player's record and the catalogue. Services that need one of them depend on this.</summary>
public sealed partial class ServerService : Component, IServerService
{
    /// <summary>Brings a service up to date after the whole record has been reloaded.</summary>
    public delegate Task ReFetchDelegate();

    static ServerService? instance;

    IServerInterface? server;
    User? user;
    IReadOnlyDictionary<string, JToken>? titleData;

    public static event ReFetchDelegate? OnReFetch;

    /// <exception cref="InvalidOperationException">Nobody is logged in.</exception>
    public static User User => instance.OrNull()?.user ?? throw new InvalidOperationException("No user is currently logged in");

    public static IServerInterface Server => instance.OrNull()?.server ?? throw NotInitialised();

    /// <summary>What was loaded at the start, by key without its version.</summary>
    public static IReadOnlyDictionary<string, JToken> TitleData => instance.OrNull()?.titleData ?? throw NotInitialised();

    /// <summary>Whether there is a <see cref="Server"/>.</summary>
    public static bool Ready => instance.OrNull()?.server != null;

    /// <summary>Whether there is a <see cref="User"/>.</summary>
    public static bool UserLoggedIn => instance.OrNull()?.user != null;

    public static DateTime ServerTimeUTCNow => Server.ServerTimeUTCNow;

    IServerInterface IServerService.Server => Server;
    IVeyraUser IServerService.User => User;
    bool IServerService.UserLoggedIn => UserLoggedIn;

    static ServerService Instance => instance.OrNull() ?? throw new InvalidOperationException("No server has been made yet");

    [ProgramLoad]
    static void Init()
    {
        (instance, OnReFetch) = (null, null);
        EngineLog.Written -= Application_logMessageReceived;
    }

    /// <summary>Reloads the whole record, and waits for everything that depends on it. Unsaved changes are lost.</summary>
    public async Task ReFetchAllUserData(CancellationToken cancellationToken = default)
    {
        if (user is null) throw new InvalidOperationException("User must not be null at this point");

        // During start-up the store may not be there yet; it then fetches its details when it starts.
        var storeDetails = Service.TryGet<IStoreService>()?.FetchUserStoreDetails(cancellationToken) ?? Task.CompletedTask;
        await Task.WhenAll(FetchRecord(cancellationToken), storeDetails);
        if (cancellationToken.IsCancellationRequested) return;
        await Task.WhenAll([.. (OnReFetch?.GetInvocationList() ?? []).Select(handler => ((ReFetchDelegate)handler)())]);
        existingErrors.Clear();
        EventManager.Fire(this, new UserDataUpdatedEvent());
    }

    public async Task FlagAsDevUser()
    {
        if (!Ready || !Server.Authentication.IsLoggedIn)
        {
            Log.Warning(nameof(ServerService), "Not flagging user as dev user as no user currently logged in.");
            return;
        }
        if (User.IsDevUser) return;
        await Server.ServerScript.ExecuteFunctionAsync("Standard-FlagUserAsDev", new() { ["deviceId"] = ServerConnection.DeviceId });
        User.SetDeveloperUser();
    }

    /// <summary>Lets a developer start again as a new player.</summary>
    public static async Task ClearSaveData()
    {
        var service = Instance;
        await Server.ServerScript.ExecuteFunctionAsync("Entity-DebugClearSaveData");
        await service.ReFetchAllUserData();
    }

    /// <summary>Quits the game. The task never completes, so callers go no further in the remaining frames.</summary>
    internal static Task Quit()
    {
        GameLoop.Quit();
        return new TaskCompletionSource().Task;
    }

    static Task FetchRecord(CancellationToken cancel) => Task.WhenAll(User.FetchInventory(cancel), User.FetchFastUserDataAsync(cancel),
        User.FetchAndMigratePlayerTitleDataAsync(cancel), User.FetchStatistics(cancel));

    static InvalidOperationException NotInitialised() => new("Server manager instance has not been initialised");
}
