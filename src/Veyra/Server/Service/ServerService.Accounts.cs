using Backend.Client;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Logging;
using Larkspur.UIPanels;
using Veyra.Analytics;
using Veyra.Core;
using Veyra.Events;
using static Veyra.Core.AsyncCall;
using static Veyra.Server.BackendServerAdapter;

namespace Veyra.Server;

// Whose record is used: this device's, or that of an account elsewhere with which the player has signed in.
public sealed partial class ServerService
{
    public const string AutoLoginPlayformKey = "_loginPlatform", AutoLoginSocialValue = "socnet", AutoLoginAppleValue = "apple";

    const int SwitchWarningTitle = -1406606820, SocialSwitchWarning = -2108289982;
    const int AppleSwitchWarning = 1778985546, LoginFailed = -1392699115;

    /// <summary>Everything that differs between the two ways of signing in.</summary>
    sealed record Provider(string Name, string Preference, PanelID Warning, int WarningText, Func<Task<bool>> HasForeignLink,
        Func<bool, CancellationToken, Task<IUser>> LogIn, Func<Task<AccountLinkResult>> Link);

    /// <summary>The preference of the provider through which the player is logged in; empty for the device's account.</summary>
    string linkedLogin = "";

    /// <summary>All calls that find the token expired wait for the same new login.</summary>
    Task? relogin;

    public static bool AutoLoginToSocial { get => AutoLogin == AutoLoginSocialValue; set => AutoLogin = value ? AutoLoginSocialValue : ""; }
    public static bool AutoLoginToApple { get => AutoLogin == AutoLoginAppleValue; set => AutoLogin = value ? AutoLoginAppleValue : ""; }

    public bool SocialLinkedAccountLoggedIn => linkedLogin == AutoLoginSocialValue;
    public bool AppleLinkedAccountLoggedIn => linkedLogin == AutoLoginAppleValue;
    public bool SocialAccountLoggedIn => linkedLogin != "";

    static string AutoLogin
    {
        get => Preferences.GetText(AutoLoginPlayformKey);
        set
        {
            Preferences.SetText(AutoLoginPlayformKey, value);
            Preferences.Save();
        }
    }

    static SocialLoginService Social => Service.Get<SocialLoginService>();
    static AppleSignInService Apple => Service.Get<AppleSignInService>();
    static IAuthenticationInterface Authentication => Server.Authentication;

    static Provider SocialProvider => new("SocialNetwork", AutoLoginSocialValue, UIPopupIds.PopupSocialLoginWarning, SocialSwitchWarning,
        HasForeignLinkedSocialAccount, (create, cancel) => Authentication.LoginSocial(Social.SocialAccessToken, create, cancel),
        () => Authentication.LinkSocialAccount(Social.SocialAccessToken));

    static Provider AppleProvider => new("Apple", AutoLoginAppleValue, UIPopupIds.PopupAppleLoginWarning, AppleSwitchWarning,
        HasForeignLinkedAppleAccount, (create, cancel) => Authentication.LoginApple(Apple.IdentityToken!, create, cancel),
        () => Authentication.LinkAppleAccount(Apple.IdentityToken!));

    /// <summary>Switches to the game that is linked to the player's account there; if there is none, links this one.</summary>
    /// <returns>False if the player cancelled, and nothing has changed.</returns>
    public async Task<bool> LoginAndLinkWithSocial()
    {
        Note("Logging in and linking account with SocialNetwork");
        return await Social.LoginWithSocial() && await LoginAndLink(SocialProvider, Social.UserName, Social.UserEmail);
    }

    /// <inheritdoc cref="LoginAndLinkWithSocial"/>
    public async Task<bool> LoginAndLinkWithApple()
    {
        Note("Logging in and linking account with Apple");
        return await Apple.SignInWithApple(false) && await LoginAndLink(AppleProvider, null, Apple.UserEmail);
    }

    /// <summary>Whether this game is linked to somebody other than the person who has just signed in.</summary>
    public static async Task<bool> HasForeignLinkedSocialAccount() =>
        Verified(await BackendServerAdapter.ClientAPI.GetAccountAsync()).SocialId is { Length: > 0 } linked
            && linked != Social.SocialUserId;

    /// <inheritdoc cref="HasForeignLinkedSocialAccount"/>
    public static async Task<bool> HasForeignLinkedAppleAccount() =>
        Verified(await BackendServerAdapter.ClientAPI.GetAccountAsync()).AppleId is { Length: > 0 } linked && linked != Apple.UserId;

    /// <summary>Returns to this device's own game.</summary>
    public async Task LogOutOfSocialAccounts()
    {
        Note("Logging out of social accounts and logging into default anonymous login");
        BeginRecord(await Authentication.LoginAnonymous(ServerConnection.DeviceId, forceReLogin: true));
        Note("Successfully logged into anonymous account, master id: " + User.UserData.UserMasterId);
        AutoLogin = linkedLogin = "";
        await ReFetchAllUserData();
        EventManager.Fire(this, new SocialUserLoggedInEvent { accountType = "None" });
    }

    /// <summary>Deletes everything that the server and this device know about the player. The game has to quit afterwards.</summary>
    public async Task DeletePlayerAccount()
    {
        // The server deletes the logins with the player. If they were unlinked first, a failure in between would lock the player out.
        await Server.ServerScript.ExecuteFunctionAsync("Standard-DeleteCurrentPlayerAccount");
        DisableBackendTelemetryEventLogging();
        linkedLogin = "";
        Apple.CachedIdentityToken = null;
        Preferences.DeleteAll();
        Preferences.Save();
    }

    /// <summary>The same player continues with the record, including anything that isn't saved yet.</summary>
    /// <exception cref="InvalidOperationException">A different player is now logged in, and must not get the waiting call.</exception>
    public Task ReloginUserAfterTokenExpiry(CancellationToken cancellationToken) =>
        relogin is { IsCompleted: false } ? relogin : relogin = LogInAgain(cancellationToken);

    async Task LogInAgain(CancellationToken cancel)
    {
        var before = user;
        var login = await TryAllowRetry(() => PerformInitialLogin(cancel), FailureTexts.ServerSilent, LoginFailed, LoadingScreenType.None,
            allowCancel: true, rethrowException: false, catchAllErrors: true);
        if (!login.Successful)
        {
            Log.Error(nameof(ServerService), $"Re-login failed, login result: {login.Successful}. Quitting App.");
            await Quit();
        }
        if (user == before) return;
        await Insist(() => ReFetchAllUserData(cancel));
        throw new InvalidOperationException("The login has expired, and another player is logged in now.");
    }

    /// <summary>Logs in the way the player did last; failing that, as this device.</summary>
    async Task PerformInitialLogin(CancellationToken cancel = default)
    {
        linkedLogin = "";
        var account = await TryAutoLogin(cancel)
            ?? await Authentication.LoginAnonymous(ServerConnection.DeviceId, cancellationToken: cancel);
        if (account.UserMasterId != user?.UserData.UserMasterId) BeginRecord(account);
        Note($"Logged in to user id: {account.UserTitleId} (Master ID: {account.UserMasterId})");
        AnalyticsManager.SetAttributionParameter("backend_player_id", account.UserMasterId);
    }

    async Task<IUser?> TryAutoLogin(CancellationToken cancel)
    {
        if ((AutoLoginToSocial ? SocialProvider : AutoLoginToApple ? AppleProvider : null) is not { } provider) return null;
        Note($"Attempting to login with {provider.Name}");
        bool isSignedIn = AutoLoginToSocial ? Social.IsLoggedIn || await Social.LoginWithSocial()
            : Apple.AppleSignInAvailable && await Apple.QuickSignInWithApple();
        if (!isSignedIn) return null;
        try
        {
            var account = await provider.LogIn(false, cancel);
            linkedLogin = provider.Preference;
            Note($"{provider.Name} login successful");
            return account;
        }
        catch (Exception)
        {
            AutoLogin = "";
            return null;
        }
    }

    async Task<bool> LoginAndLink(Provider provider, string? name, string? email)
    {
        if (!User.IsNewUser && await provider.HasForeignLink() && !await ConfirmSwitch(provider)) return false;
        bool isNewLink = false;
        try
        {
            Note($"Attempting to log into current account with {provider.Name} details");
            BeginRecord(await provider.LogIn(false, default));
        }
        catch (BackendAPIException error)
        {
            Note($"Login with {provider.Name} failed, linking the existing account instead\n{error.Message}");
            var link = await provider.Link();
            if (link == AccountLinkResult.Failed) return false;
            if (link == AccountLinkResult.AccountAlreadyHasLink)
            {
                Note($"{provider.Name} account already exists, attempting to create new account");
                BeginRecord(await provider.LogIn(true, default));
            }
            isNewLink = true;
        }
        AutoLogin = linkedLogin = provider.Preference;
        await ReFetchAllUserData();
        var api = BackendServerAdapter.ClientAPI;
        if (!string.IsNullOrWhiteSpace(name) && name != User.UserData.DisplayName)
            await TryUpdate("display name", api.SetDisplayNameAsync(name));
        if (!string.IsNullOrWhiteSpace(email)) await TryUpdate("contact email", api.SetContactEmailAsync(email));
        EventManager.Fire(this, new SocialUserLoggedInEvent { accountType = provider.Name, newLink = isNewLink });
        return true;
    }

    /// <summary>Asks the player, and hides the caller's loading icon meanwhile.</summary>
    static async Task<bool> ConfirmSwitch(Provider provider)
    {
        var panels = Service.Get<UIPanelService>();
        bool wasBusy = panels.PanelIsActive(UIPanelIds.UnobtrusiveLoadingIcon);
        if (wasBusy) panels.Hide(UIPanelIds.UnobtrusiveLoadingIcon);
        string answer = await panels.GetPopup(provider.Warning).SetTitle(SwitchWarningTitle).SetBodyText(provider.WarningText)
            .ShowPopupOnTopAsync();
        if (wasBusy) panels.Show(UIPanelIds.UnobtrusiveLoadingIcon);
        return answer == UIPanel.PopupResult_Confirm;
    }

    /// <summary>A failure is only logged, as signing in has already worked.</summary>
    static async Task TryUpdate<T>(string what, Task<ApiAnswer<T>> call) where T : class
    {
        try { Verified(await call, false); }
        catch (Exception error) { Log.Error(nameof(ServerService), $"Failed to set {what}: {error.Message}"); }
    }

    void BeginRecord(IUser account)
    {
        user?.Retire();
        user = new User(account, Server);
    }

    static void Note(string message) => Log.Info(nameof(ServerService), message);
}
