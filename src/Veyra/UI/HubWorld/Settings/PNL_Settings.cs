using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Versioning;
using Veyra.Core;
using Veyra.EnvironmentCustomisation;
using Veyra.Server;
using Veyra.Services;
using Veyra.Sound;

namespace Veyra.UI;

/// <summary>The settings as a desk drawer: options on the left, links on the right. Whatever doesn't apply here is hidden.</summary>
public sealed class PNL_Settings : UIPanel_Validated
{
    static readonly LocLanguages[] languages = Enum.GetValues<LocLanguages>();
    static readonly LocID staysHere = "Settings_StaysHere", goesToServer = "Settings_GoesToServer";
    static readonly LocID copied = "Settings_Copied", idTitle = "Settings_PlayerId";
    static readonly LocID privacyTitle = "Settings_Privacy", privacyHere = "Privacy_Here";
    static readonly LocID privacyHosted = "Privacy_Hosted", creditsText = "Credits_Body";

    [Authored] Label playerId = null!;
    [Authored] UILocLabelBase playerIdTitle = null!, privacyNote = null!;
    [Authored] Dropdown languageDropdown = null!;
    [Authored] Toggle musicSwitch = null!, sfxSwitch = null!;
    [Authored] SceneObject musicOffIcon = null!, sfxOffIcon = null!, helpButtonNotifier = null!, reviewButton = null!, debugButton = null!;

    /// <summary>The developer's privacy page. If there is none, a popup shows the text instead.</summary>
    [Authored] string privacyPage = "";

    static IAudioService Sound => Service.Get<IAudioService>();
    static string PlayerId => ServerService.User.UserData.UserMasterId;
    static LocSubstring[] ServerName => [ServerConnection.Transport.Address.Authority];

    /// <summary>Enters the main menu again, since a code or a debug tool may have changed what it shows.</summary>
    public void UI_BackButtonPressed()
    {
        UI_ClosePopup_Confirm();
        if (FSM_HubWorld.InMainMenu) FSM_HubWorld.FSM.ChangeState("MainMenu");
    }

    public void UI_ToggleMusicEnabled()
    {
        Sound.ToggleMusic();
        RefreshSwitches();
    }

    public void UI_ToggleSFXEnabled()
    {
        Sound.ToggleSFX();
        RefreshSwitches();
    }

    public void UI_LanguageChosen(int choice) => ChangeLanguage(languages[choice]).Forget();

    public void UI_PlayerIdClicked()
    {
        Desktop.Clipboard = PlayerId;
        playerIdTitle.Set(copied);
    }

    public void UI_SupportButtonClicked()
    {
        helpButtonNotifier.SetActive(false);
        UIPanelService.GetPanel(UIPopupIds.Help).ShowPopup(_clearQueue: true);
    }

    public void UI_ShowPrivacyPolicy()
    {
        if (privacyPage != "" && Desktop.OpenLink(privacyPage)) return;
        var text = ServerConnection.IsEmbedded ? privacyHere : privacyHosted;
        UIPanelService.GetPopup(UIPopupIds.PopupDefault).SetTitle(privacyTitle).SetBodyText(text, ServerName).ShowPopup(_clearQueue: true);
    }

    public void UI_ShowAppReview() => Service.Get<AppReviewService>().OpenStorePage();

    public void UI_ShowCredits() =>
        UIPanelService.GetPopup(UIPopupIds.PopupCredits).SetBodyText(creditsText, [CurrentBundleVersion.Version])
            .ShowPopup(_clearQueue: true);

    public void UI_DeletePlayerAccount() => UIPanelService.GetPanel(UIPopupIds.PopupDeletePlayerAccount).ShowPopup(_clearQueue: true);

    public void UI_RedeemPromoCode() => UIPanelService.Show(UIPopupIds.RedeemPromoCode);

    public void UI_ShowDebugTools()
    {
        if (DebugTools.AreAllowed) UIPanelService.Show(UIPopupIds.DebugTools);
    }

    /// <summary>Rebuilds home for the player now logged in.</summary>
    public void OnAccountLogin()
    {
        UI_ClosePopup_Confirm();
        FSM_HubWorld.SwitchUserAccount();
    }

    protected override void OnInit_Validated()
    {
        foreach (var button in GetComponentsInChildren<UI_LoginButton>(includeInactive: true)) button.OnAccountLogin += OnAccountLogin;
    }

    protected override void OnTurnOn()
    {
        playerId.Text = PlayerId;
        playerIdTitle.Set(idTitle);
        privacyNote.Set(ServerConnection.IsEmbedded ? staysHere : goesToServer, ServerName);
        languageDropdown.Options = [.. languages.Select(language => LocManager.GetTextViaLocHashID(new LocStruct($"Language_{language}")))];
        languageDropdown.SetWithoutNotify(Array.IndexOf(languages, LocManager.CurrentLanguage));
        helpButtonNotifier.SetActive(Service.Get<SupportDeskService>().HasUnreadUpdates);
        reviewButton.SetActive(Service.Get<AppReviewService>().HasStorePage);
        debugButton.SetActive(DebugTools.AreAllowed);
        RefreshSwitches();
        if (VeyraServerSettings.Settings.SocialSettings.FacebookLoginEnabled && !Service.Get<ServerService>().SocialAccountLoggedIn)
            Service.Get<IFTUEService>().RunFTUE(FTUESectionId.Login, false, true, false).Forget();
    }

    /// <summary>The figure at home enters again, as the player now logged in.</summary>
    protected override void OnTurnOff()
    {
        if (!GameFSM.FSM.IsInState(FSM_HubWorld.FSM) || FSM_HubWorld.FSM.IsInState("EnvironmentCustomisation")) return;
        var rooms = Service.Get<IEnvironmentService>();
        rooms.ToggleCharacterVisible(false);
        rooms.ToggleCharacterVisible(true);
    }

    static async Task ChangeLanguage(LocLanguages language)
    {
        await LocManager.SetLanguage(language);
        LocManager.SaveLanguageSelection();
    }

    void RefreshSwitches()
    {
        musicSwitch.SetWithoutNotify(Sound.MusicVolume > 0);
        sfxSwitch.SetWithoutNotify(Sound.SFXVolume > 0);
        musicOffIcon.SetActive(!musicSwitch.Value);
        sfxOffIcon.SetActive(!sfxSwitch.Value);
    }
}
