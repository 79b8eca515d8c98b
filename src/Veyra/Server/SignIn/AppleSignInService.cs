using Larkspur.GameFramework;
using Larkspur.Logging;

namespace Veyra.Server;

/// <summary>Implemented by platforms that support Apple sign-in.</summary>
public interface IAppleSignIn
{
    /// <param name="IdentityToken">Proves to the game's server who the player is. It is a secret.</param>
    sealed record Credential(string UserId, string? Email, string IdentityToken);

    /// <summary>Asks the player to sign in, and to share the e-mail address.</summary>
    /// <returns>The credential, or why there is none.</returns>
    Task<(Credential? Credential, string? Error)> SignIn();

    /// <summary>Reads the device's protected storage; null if there is nothing.</summary>
    string? GetSecret(string key);

    /// <summary>A null value deletes the secret.</summary>
    void SetSecret(string key, string? value);
}

/// <summary>Signs the player in with Apple, and keeps the token for the next start. It knows nothing of the game's server.</summary>
public sealed class AppleSignInService : IServiceStandard
{
    public const string IdentityTokenCacheKey = "_appleIdentityToken";

    /// <summary>Set before the game starts, on platforms that support it.</summary>
    public static IAppleSignIn? Platform { get; set; }

    public string? IdentityToken { get; private set; }
    public string? UserId { get; private set; }
    public string? UserEmail { get; private set; }
    public bool LoggedIn => !string.IsNullOrEmpty(IdentityToken);
    public bool AppleSignInAvailable => Platform != null;

    public string? CachedIdentityToken
    {
        get => Platform?.GetSecret(IdentityTokenCacheKey);
        set => Platform?.SetSecret(IdentityTokenCacheKey, value);
    }

    [ProgramLoad]
    static void Init() => Platform = null;

    public void InitEssentials() => Log.Info(nameof(AppleSignInService), $"Apple auth init, platform supported: {AppleSignInAvailable}");

    public void InitFinal() { }

    /// <summary>Asks the player only if there is no saved token.</summary>
    public Task<bool> QuickSignInWithApple() => SignInWithApple(true);

    public async Task<bool> SignInWithApple(bool useCacheIfPresent)
    {
        if (Platform is null) throw new InvalidOperationException("Apple auth manager has not yet been initialised");
        if (useCacheIfPresent && CachedIdentityToken is { Length: > 0 } kept)
        {
            IdentityToken = kept;
            return true;
        }
        var (credential, error) = await Platform.SignIn();
        if (credential is null)
        {
            Log.Error(nameof(AppleSignInService), $"Login with Apple failed: {error}");
            return false;
        }
        (UserId, UserEmail, IdentityToken) = credential;
        CachedIdentityToken = IdentityToken;
        Log.Info(nameof(AppleSignInService), $"Received email with apple login: {!string.IsNullOrWhiteSpace(UserEmail)}");
        Log.Info(nameof(AppleSignInService), "Login with Apple successfull");
        return true;
    }
}
