using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Larkspur.Widgets;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Events;
using Veyra.Scripts;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>The title screen, which only new players see. Players with a game elsewhere can sign in to it here.</summary>
public sealed class PNL_Splash : UIPanel
{
    [Authored] UI_SocialLoginButton socialLoginButton = null!;
    [Authored] UI_AppleLoginButton appleLoginbutton = null!;
    [Authored] Button startButton = null!;
    [Authored] Label playerId = null!;

    static string MasterId => ServerService.User.UserData.UserMasterId;

    /// <summary>Scripts decide where it leads.</summary>
    public void UI_StartButtonClicked()
    {
        startButton.Interactable = false;
        Service.Get<IEnvironmentService>().ClearAllEnvironments();
        EventManager.Fire(this, new PrimaryFTUESectionEvent(PrimaryFTUESectionId.b_SplashScreenStartClicked));
        if (EmbeddedScriptService.TriggerSignpost(EmbeddedScriptSignpost.StartButtonClicked) == EmbeddedScriptResponse.Failure)
            startButton.Interactable = true;
    }

    public void UI_PlayerIdClicked() => Desktop.Clipboard = MasterId;

    protected override void OnInit()
    {
        socialLoginButton.OnAccountLogin += OnAccountLogin;
        appleLoginbutton.OnAccountLogin += OnAccountLogin;
    }

    protected override void OnTurnOn()
    {
        playerId.Text = $"Player Id: {MasterId}";
        EventManager.Fire(this, new PrimaryFTUESectionEvent(PrimaryFTUESectionId.b_InitialSplashScreen));
        EmbeddedScriptService.TriggerSignpost(EmbeddedScriptSignpost.OnEnteredSplashScreen);
        startButton.Interactable = true;
    }

    protected override void Update()
    {
        if (BackKey.Take()) VeyraHelpers.AskUserIfWantCloseApp();
    }

    void OnAccountLogin()
    {
        if (ServerService.User.IsNewUser) UI_StartButtonClicked();
        else GameFSM.FSM.ChangeStateAsync("HubWorld").Forget();
    }
}
