using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Logging;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>Signs in with an account from elsewhere, or out of it. It is hidden if that kind of account isn't offered.</summary>
public abstract class UI_LoginButton : Component
{
    [Authored] Button? button;
    [Authored] UILocLabelBase? buttonLabel;

    /// <summary>Raised after signing in or out, as the player may be somebody else now.</summary>
    public event Action? OnAccountLogin;

    protected static ServerService Server => Service.Get<ServerService>();

    protected static SocialSettings Settings => VeyraServerSettings.Settings.SocialSettings;

    protected abstract bool IsOffered { get; }
    protected abstract bool SignsOut { get; }
    protected abstract LocID Words { get; }

    Button Button => button ??= GetComponent<Button>() ?? throw new InvalidOperationException($"button not set on {Name}");

    protected abstract Task<bool> SignIn();

    protected abstract Task SignOut();

    protected override void OnEnable()
    {
        if (ServerService.UserLoggedIn) Refresh();
    }

    protected void Refresh()
    {
        Button.Interactable = true;
        buttonLabel.OrNull()?.Set(Words);
        if (!FeatureToggles.SocialLoginEnabled || !IsOffered) Object.SetActive(false);
    }

    /// <summary>The button is enabled again afterwards, whatever the outcome.</summary>
    protected async Task Attempt()
    {
        Button.Interactable = false;
        bool hasChanged = true;
        try
        {
            if (SignsOut) await AsyncCall.Try(SignOut());
            else hasChanged = await AsyncCall.Try(SignIn(), rethrowException: false) is { Result: true };
        }
        finally { Refresh(); }
        Log.Info(GetType().Name, $"Account changed: {hasChanged}, linked account logged in: {Server.SocialAccountLoggedIn}");
        if (hasChanged) OnAccountLogin?.Invoke();
    }
}

public sealed class UI_SocialLoginButton : UI_LoginButton
{
    /// <summary>Never offers to sign out.</summary>
    [Authored] bool alwaysShowLogIn;

    public bool LoggedInAndLinked => Service.Get<SocialLoginService>().IsLoggedIn && Server.SocialLinkedAccountLoggedIn;

    protected override bool IsOffered => Settings.FacebookLoginEnabled;
    protected override bool SignsOut => LoggedInAndLinked && !alwaysShowLogIn;
    protected override LocID Words => SignsOut ? "#-610125908" : "#-1891940341";

    public void UI_LoginWithSocial() => Attempt().Forget();

    public void UpdateSocialLoginButton() => Refresh();

    protected override Task<bool> SignIn() => Server.LoginAndLinkWithSocial();

    protected override Task SignOut() => Service.Get<SocialLoginService>().LogoutOfSocial();
}

public sealed class UI_AppleLoginButton : UI_LoginButton
{
    protected override bool IsOffered => Service.Get<AppleSignInService>().AppleSignInAvailable && Settings.AppleLoginEnabled;
    protected override bool SignsOut => ServerService.AutoLoginToApple;
    protected override LocID Words => Server.AppleLinkedAccountLoggedIn ? "#-1777693228" : "#-832734523";

    public void UI_LoginWithApple() => Attempt().Forget();

    public void UpdateAppleLoginButton() => Refresh();

    protected override Task<bool> SignIn() => Server.LoginAndLinkWithApple();

    protected override Task SignOut() => Server.LogOutOfSocialAccounts();
}
