namespace Backend.Client;

/// <summary>Accounts, title data, catalogue, inventory, player data and friends.</summary>
public sealed class ClientAPI(ApiSettings settings, AuthenticationContext? context = null) : Api(settings, context)
{
    /// <summary>On success, all API objects that share <see cref="Api.Context"/> call as this player.</summary>
    /// <param name="secret">At least 32 characters.</param>
    /// <param name="subjectId">The player's id at the service that issued the secret; stored with an account that this creates.</param>
    public async Task<ApiAnswer<LoginResult>> LoginAsync(LoginKind kind, string secret, bool createAccount, string? subjectId = null)
    {
        var answer = await Send<LoginResult>(Request("Login", new { kind = kind.Name(), secret, createAccount, subjectId }));
        if (answer.Result is not { } login) return answer;
        (Context.PlayerId, Context.Entity, Context.Token) = (login.PlayerId, login.EntityToken.Entity, login.EntityToken.Token);
        login.AuthenticationContext = Context;
        return answer;
    }

    /// <summary>Adds a login to the account. If it is taken, or the second of its kind, the error is AccountAlreadyLinked.</summary>
    public Task<ApiAnswer<Done>> LinkAsync(LoginKind kind, string secret, string? subjectId = null) =>
        Send<Done>(Request("Link", new { kind = kind.Name(), secret, subjectId }));

    /// <summary>Removes the account's login of this kind. The token stays valid.</summary>
    public Task<ApiAnswer<Done>> UnlinkAsync(LoginKind kind) => Send<Done>(Request("Unlink", new { kind = kind.Name() }));

    public Task<ApiAnswer<AccountInfo>> GetAccountAsync() => Send<AccountInfo>(Request("GetAccount"));

    public Task<ApiAnswer<AccountInfo>> SetDisplayNameAsync(string displayName) =>
        Send<AccountInfo>(Request("SetDisplayName", new { displayName }));

    /// <summary>Accepted but not stored.</summary>
    public Task<ApiAnswer<Done>> SetContactEmailAsync(string email) => Send<Done>(Request("SetContactEmail", new { email }));

    /// <summary>Accepted but not stored.</summary>
    public Task<ApiAnswer<Done>> RegisterPushAsync(string deviceToken) => Send<Done>(Request("RegisterPush", new { deviceToken }));

    public Task<ApiAnswer<TimeResult>> GetTimeAsync() => Send<TimeResult>(Request("GetTime"));

    /// <summary>JSON strings by key. Unknown keys are left out.</summary>
    public Task<ApiAnswer<TextsResult>> GetTitleDataAsync(params string[] keys) =>
        Send<TextsResult>(Request("GetTitleData", new { keys }, keys));

    /// <summary>Every value as a string: "true", "1440", or a list or an object as JSON.</summary>
    public Task<ApiAnswer<TextsResult>> GetRemoteConfigAsync() => Send<TextsResult>(Request("GetRemoteConfig"));

    /// <summary>A short-lived download address, for <see cref="ApiSettings.CreateHttpClient"/>.</summary>
    public async Task<ApiAnswer<FileAddress>> GetContentUrlAsync(string key)
    {
        var answer = await Send<FileAddress>(Request("GetContentUrl", new { key }, [key]));
        answer.Result?.Resolve(Settings);
        return answer;
    }

    public Task<ApiAnswer<CatalogResult>> GetCatalogAsync(string? catalogVersion = null) =>
        Send<CatalogResult>(Request("GetCatalog", new { catalogVersion }));

    /// <param name="names">Leave out to get all.</param>
    public Task<ApiAnswer<StatisticsResult>> GetStatisticsAsync(params string[] names) =>
        Send<StatisticsResult>(Request("GetStatistics", new { names }));

    /// <summary>JSON strings by key.</summary>
    /// <param name="keys">Leave out to get all.</param>
    public Task<ApiAnswer<TextsResult>> GetPlayerDataAsync(params string[] keys) =>
        Send<TextsResult>(Request("GetPlayerData", new { keys }, keys));

    /// <param name="data">JSON strings by key.</param>
    public Task<ApiAnswer<Done>> SetPlayerDataAsync(IReadOnlyDictionary<string, string> data) =>
        Send<Done>(Request("SetPlayerData", new { data }, data.Keys));

    public Task<ApiAnswer<InventoryResult>> GetInventoryAsync() => Send<InventoryResult>(Request("GetInventory"));

    public Task<ApiAnswer<Done>> ConsumeItemAsync(string itemInstanceId, int count) =>
        Send<Done>(Request("ConsumeItem", new { itemInstanceId, count }));

    /// <summary>For developers only.</summary>
    public Task<ApiAnswer<Done>> AddCurrencyAsync(string currencyCode, int amount) =>
        Send<Done>(Request("AddCurrency", new { currencyCode, amount }));

    public Task<ApiAnswer<FriendsResult>> GetFriendsAsync() => Send<FriendsResult>(Request("GetFriends"));

    /// <summary>Makes the two players friends at once. Your own code or an unknown one gives InvalidRequest.</summary>
    /// <param name="friendCode">The other player's <see cref="AccountInfo.FriendCode"/>, in upper or lower case.</param>
    public Task<ApiAnswer<FriendInfo>> AddFriendAsync(string friendCode) => Send<FriendInfo>(Request("AddFriend", new { friendCode }));

    public Task<ApiAnswer<FunctionResult>> RunFunctionAsync(FunctionRequest request) => Send<FunctionResult>(request);
}

/// <summary>Runs the same cloud functions as <see cref="ClientAPI"/>.</summary>
public sealed class CloudScriptAPI(ApiSettings settings, AuthenticationContext context) : Api(settings, context)
{
    public Task<ApiAnswer<FunctionResult>> RunFunctionAsync(FunctionRequest request) => Send<FunctionResult>(request);
}

/// <summary>Records the game's own events and telemetry.</summary>
public sealed class EventsAPI(ApiSettings settings, AuthenticationContext context) : Api(settings, context)
{
    public Task<ApiAnswer<Done>> WriteEventsAsync(params EventContents[] events) => Send<Done>(Request("WriteEvents", new { events }));
}

/// <summary>Has no calls: cloud functions assign players to the groups of a competition.</summary>
public sealed class GroupsAPI(ApiSettings settings, AuthenticationContext context) : Api(settings, context);
