namespace Veyra.Server;

/// <summary>Who is logged in, and the ways to change that.</summary>
public interface IAuthenticationInterface
{
    bool IsLoggedIn { get; }

    /// <exception cref="InvalidOperationException">Nobody is logged in.</exception>
    IUser ActiveUser { get; }

    /// <summary>Logs in to this device's account, and creates it if there is none.</summary>
    Task<IUser> LoginAnonymous(string userId, bool forceReLogin = false, bool useCustomId = false,
        CancellationToken cancellationToken = default);

    /// <exception cref="BackendAPIException">No account is linked to this identity, and none is to be created.</exception>
    Task<IUser> LoginSocial(string accessToken, bool createNewAccount, CancellationToken cancellationToken = default);

    Task<AccountLinkResult> LinkSocialAccount(string accessToken, CancellationToken cancellationToken = default);

    /// <inheritdoc cref="LoginSocial"/>
    Task<IUser> LoginApple(string identityToken, bool createNewAccount, CancellationToken cancellationToken = default);

    Task<AccountLinkResult> LinkAppleAccount(string identityToken, CancellationToken cancellationToken = default);

    Task RegisterPushNotifcations(string deviceToken);
}

/// <summary>An account, as it was at login.</summary>
public interface IUser
{
    enum LoginTypes { Anonymous = 0, AnonymousKeychain = 1, Social = 2, Apple = 3 }

    /// <summary>The player's id.</summary>
    string UserMasterId { get; }

    /// <summary>The id under which the player's objects are stored.</summary>
    string UserTitleId { get; }

    string? DisplayName { get; }

    /// <summary>Whether this login created the account.</summary>
    bool NewUser { get; }

    DateTime Created { get; }
    LoginTypes LoginType { get; }
}

public enum AccountLinkResult { Failed = 0, AccountAlreadyHasLink = 1, Successful = 2 }
