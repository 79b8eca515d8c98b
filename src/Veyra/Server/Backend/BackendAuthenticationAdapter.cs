using System.Globalization;
using Backend.Client;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Veyra.Events;
using static Veyra.Server.BackendServerAdapter;

namespace Veyra.Server;

/// <summary>Logs the player in and links accounts. The server service decides which login to use.</summary>
public sealed class BackendAuthenticationAdapter(BackendServerAdapter serverAdapter, Func<CancellationToken, Task> reLoginCallback)
    : IAuthenticationInterface
{
    const string FailureCountKey = "ConnectionFailedPrefCounter";
    const string FirstFailureTimeKey = "ConnectionFailedInitialTimestamp", FirstFailureNetworkKey = "ConnectionFailedInitialConnection";
    const int NoNetwork = 0, LocalNetwork = 2;

    BackendUser? currentUser;
    DateTime? loginTokenExpiry;

    public static AuthenticationContext? BackendAuthenticationContext { get; private set; }

    public static EntityKey? PlayerEntity { get; private set; }

    /// <summary>In whole dollars, at the time of the login; null if the player has bought nothing.</summary>
    public static uint? TotalUSDSpent { get; private set; }

    /// <summary>The player id of this device's own account.</summary>
    public static string? PlayerMasterID { get; private set; }

    public bool IsLoggedIn => currentUser != null;

    public IUser ActiveUser => currentUser ?? throw new InvalidOperationException("No user is currently logged in");

    [ProgramLoad]
    static void Init() => (BackendAuthenticationContext, PlayerEntity, TotalUSDSpent, PlayerMasterID) = (null, null, null, null);

    public async Task<IUser> LoginAnonymous(string userId, bool forceReLogin, bool useCustomId, CancellationToken cancellationToken)
    {
        if (currentUser != null && !forceReLogin) return currentUser;
        string secret = useCustomId ? userId : "Standalone-" + ServerConnection.DeviceId;
        var answer = await BackendServerAdapter.ClientAPI.LoginAsync(LoginKind.Device, secret, createAccount: true);
        var user = TakeLogin(answer, IUser.LoginTypes.Anonymous, logError: true);
        Log.Info(nameof(BackendAuthenticationAdapter), $"Anonymous login successful, BackendId: {user.UserMasterId}");
        PlayerMasterID = user.UserMasterId;
        return user;
    }

    public Task<IUser> LoginSocial(string accessToken, bool createNewAccount, CancellationToken cancellationToken) =>
        LoginLinked(LoginKind.Social, IUser.LoginTypes.Social, accessToken, createNewAccount);

    public Task<IUser> LoginApple(string identityToken, bool createNewAccount, CancellationToken cancellationToken) =>
        LoginLinked(LoginKind.Apple, IUser.LoginTypes.Apple, identityToken, createNewAccount);

    public Task<AccountLinkResult> LinkSocialAccount(string accessToken, CancellationToken cancellationToken) =>
        Link(LoginKind.Social, accessToken);

    public Task<AccountLinkResult> LinkAppleAccount(string identityToken, CancellationToken cancellationToken) =>
        Link(LoginKind.Apple, identityToken);

    public async Task RegisterPushNotifcations(string deviceToken) =>
        Verified(await BackendServerAdapter.ClientAPI.RegisterPushAsync(deviceToken));

    /// <summary>Logs in again if the token has expired, unless a developer has changed the clock.</summary>
    public async Task VerifyLoggedIn(CancellationToken cancellationToken)
    {
        if (loginTokenExpiry is not { } expiry || ExtraHours != 0 || serverAdapter.ServerTimeUTCNow <= expiry) return;
        Log.Info(nameof(BackendAuthenticationAdapter), "User login expired, re-logging in");
        currentUser = null;
        await reLoginCallback(cancellationToken);
    }

    // Callers use these to find out whether there is an account, so a failure isn't logged.
    async Task<IUser> LoginLinked(LoginKind kind, IUser.LoginTypes type, string token, bool createNewAccount) =>
        TakeLogin(await BackendServerAdapter.ClientAPI.LoginAsync(kind, token, createNewAccount, SubjectOf(kind)), type, false);

    /// <summary>The id of whoever has signed in. The server can't read it from a token, so it is stored with the account.</summary>
    static string? SubjectOf(LoginKind kind) =>
        kind == LoginKind.Apple ? Service.Get<AppleSignInService>().UserId : Service.Get<SocialLoginService>().SocialUserId;

    BackendUser TakeLogin(ApiAnswer<LoginResult> answer, IUser.LoginTypes type, bool logError)
    {
        CheckForLoginConnectionIssue(answer);
        var login = Verified(answer, logError);
        if (login.Account is null) throw new InvalidOperationException("Backend anonymous login account info null");
        (BackendAuthenticationContext, PlayerEntity) = (login.AuthenticationContext, login.EntityToken.Entity);
        (loginTokenExpiry, TotalUSDSpent) = (login.EntityToken.Expiration, login.Account.TotalUSDSpent);
        return currentUser = new(login, type);
    }

    static async Task<AccountLinkResult> Link(LoginKind kind, string token)
    {
        var answer = await BackendServerAdapter.ClientAPI.LinkAsync(kind, token, SubjectOf(kind));
        if (answer.Error?.Code == ApiErrorCode.AccountAlreadyLinked) return AccountLinkResult.AccountAlreadyHasLink;
        Verified(answer);
        return AccountLinkResult.Successful;
    }

    /// <summary>Counts the logins that couldn't reach the server, across restarts, and reports them at the next successful one.</summary>
    void CheckForLoginConnectionIssue(ApiAnswer answer)
    {
        int failures = Preferences.GetInt(FailureCountKey);
        long now = new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds();
        if (answer.Error?.Code == ApiErrorCode.ServiceUnavailable)
        {
            if (failures == 0)
            {
                Preferences.SetInt(FirstFailureNetworkKey, Device.IsOnline ? LocalNetwork : NoNetwork);
                Preferences.SetText(FirstFailureTimeKey, now.ToString(CultureInfo.InvariantCulture));
            }
            Preferences.SetInt(FailureCountKey, failures + 1);
            Preferences.Save();
        }
        else if (answer.Error is null && failures > 0)
        {
            _ = long.TryParse(Preferences.GetText(FirstFailureTimeKey), CultureInfo.InvariantCulture, out long first);
            EventManager.Fire(this, new LoginFailedEvent { secondsSinceFirstAttempt = (int)(now - first), attemptCount = failures });
            Preferences.Delete(FailureCountKey);
            Preferences.Save();
        }
    }
}

/// <summary>The account that the player has logged in to.</summary>
public sealed class BackendUser(LoginResult login, IUser.LoginTypes loginType) : IUser
{
    public string UserMasterId { get; } = login.PlayerId;
    public string UserTitleId { get; } = login.EntityToken.Entity.Id;
    public string? DisplayName { get; } = login.Account.DisplayName;
    public bool NewUser { get; } = login.NewlyCreated;
    public DateTime Created { get; } = login.Account.Created;
    public IUser.LoginTypes LoginType { get; } = loginType;
}
