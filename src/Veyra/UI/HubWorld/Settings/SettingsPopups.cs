using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;
using Veyra.Services;
using static Veyra.Services.SupportDeskService;

namespace Veyra.UI;

/// <summary>Deletes the player's account once the word has been typed, and ends the game.</summary>
public sealed class PNL_Popup_DeletePlayerAccount : UIPanel_Popup_Validated
{
    const string Word = "delete";
    const int DeletedTitle = 246295621, DeletedBody = 2056684485;

    [Authored] InputField deleteInputField = null!;
    [Authored] Button deleteButton = null!;

    readonly PressGuard guard = new();

    public bool DeletionAllowed => deleteInputField.Value.AsSpan().Trim().Equals(Word, StringComparison.OrdinalIgnoreCase);

    public void UI_DeletePlayerAccount() => guard.Run(async () =>
    {
        if (!DeletionAllowed) return;
        var deletion = await AsyncCall.Try(Service.Get<ServerService>().DeletePlayerAccount(), rethrowException: false);
        if (!deletion.Successful) return;
        UI_ClosePopup_Confirm();
        await UIPanelService.GetPopup(UIPopupIds.PopupDefault).SetTitle(DeletedTitle).SetBodyText(DeletedBody)
            .ShowPopupAsync(_clearQueue: true);
        GameLoop.Quit();
    });

    public void UI_Close() => guard.IfIdle(UI_ClosePopup_Cancel);

    protected override void OnTurnOn() => deleteInputField.Value = "";

    protected override void OnShown() => deleteInputField.Focus();

    protected override void Update() => deleteButton.Interactable = DeletionAllowed;
}

/// <summary>Redeems a code. The rewards are shown in their own popup.</summary>
public sealed class PNL_RedeemPromoCode_Popup : UIPanel_Validated
{
    const int AlreadyUsed = -155054823, Unknown = 1758305141;

    [Authored] InputField inputField = null!;

    readonly PressGuard guard = new();

    public void UI_RedeemCode() => guard.Run(async () =>
    {
        string code = inputField.Value;
        if (string.IsNullOrWhiteSpace(code)) return;
        var (result, item) = await Service.Get<PromoCodeService>().RedeemPromoCode(code);
        if (result != PromoCodeResult.Successful)
        {
            int why = result == PromoCodeResult.AlreadyRedeemed ? AlreadyUsed : Unknown;
            await UIPanelService.GetPopup(UIPopupIds.PopupError).SetTitle(FailureTexts.ErrorTitle).SetBodyText(why).ShowPopupOnTopAsync();
            inputField.Focus();
            return;
        }
        UI_ClosePopup_Cancel();
        UIPanelService.Hide(UIPanelIds.Settings);
        EventManager.Fire(this, new PromoCodeRedeemedEvent { PromoCode = code, ItemId = item?.ItemId });
    });

    public void UI_Close() => guard.IfIdle(UI_ClosePopup_Cancel);

    protected override void OnTurnOn() => inputField.Value = "";

    protected override void OnShown() => inputField.Focus();
}

/// <summary>Asks what the problem is, and opens the support desk for it.</summary>
public sealed class PNL_Help : UIPanel_Popup_Validated
{
    [Authored] SceneObject supportNotifier = null!, faqButton = null!;

    /// <summary>The developer's FAQ page. Without one, its button is hidden.</summary>
    [Authored] string FAQUrl = "";

    static SupportDeskService Desk => Service.Get<SupportDeskService>();

    public void UI_FAQButtonClick()
    {
        Desktop.OpenLink(FAQUrl);
        UI_ClosePopup_Confirm();
    }

    public void UI_PurchaseIssueButtonClicked() => Open(IssueType.vx_purchases);
    public void UI_BugButtonClicked() => Open(IssueType.vx_bug);
    public void UI_QuestionButtonClicked() => Open(IssueType.vx_question);
    public void UI_LostAccountButtonClicked() => Open(IssueType.vx_lost_account);
    public void UI_OpenSupport() => Open(IssueType.vx_general_support);

    protected override void OnTurnOn()
    {
        supportNotifier.SetActive(Desk.HasUnreadUpdates);
        faqButton.SetActive(FAQUrl != "");
    }

    void Open(IssueType topic)
    {
        UI_ClosePopup_Confirm();
        Desk.OpenSupportDesk(topic);
    }
}
