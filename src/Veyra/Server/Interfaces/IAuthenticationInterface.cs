namespace Veyra.Server;

/// <summary>Who is logged in, and the ways to change that.</summary>
public interface IAuthenticationInterface
{
    bool IsLoggedIn { get; }

    /// <exception cref="InvalidOperationException">Nobody is logged in.</exception>
    IUser ActiveUser { get; }

    /// <summary>Logs in to the account of this device, which is made if there is none.</summary>
    Task<IUser> LoginAnonymous(string _userId, bool _forceReLogin = false, bool _useCustomId = false,
        CancellationToken _cancellationToken = default);

    /// <exception cref="BackendAPIException">No account is linked to this identity, and none is to be made.</exception>
    Task<IUser> LoginSocial(string _accessToken, bool _createNewAccount, CancellationToken _cancellationToken = default);

    Task<AccountLinkResult> LinkSocialAccount(string _accessToken, CancellationToken _cancellationToken = default);

    /// <inheritdoc cref="LoginSocial"/>
    Task<IUser> LoginApple(string _identityToken, bool _createNewAccount, CancellationToken _cancellationToken = default);

    Task<AccountLinkResult> LinkAppleAccount(string _identityToken, CancellationToken _cancellationToken = default);

    Task RegisterPushNotifcations(string _deviceToken);
}

/// <summary>An account, as a login found it.</summary>
public interface IUser
{
    enum LoginTypes { Anonymous = 0, AnonymousKeychain = 1, Social = 2, Apple = 3 }

    /// <summary>The player's id.</summary>
    string UserMasterId { get; }

    /// <summary>The id under which the player's objects are stored.</summary>
    string UserTitleId { get; }

    string? DisplayName { get; }

    /// <summary>Whether this login made the account.</summary>
    bool NewUser { get; }

    DateTime Created { get; }
    LoginTypes LoginType { get; }
}

public enum AccountLinkResult { Failed = 0, AccountAlreadyHasLink = 1, Successful = 2 }
