using Backend.Client;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>Shows the player's friend code, and accepts another player's. One code is enough to make both friends.</summary>
public sealed class PNL_InviteFriend : UIPanel_Popup_Validated
{
    static readonly LocID copied = "Invite_Copied", unknownCode = "Invite_Unknown", alone = "Invite_Alone", hint = "Invite_Hint";

    [Authored] Label ownCode = null!;
    [Authored] InputField otherCode = null!;
    [Authored] UILocLabelBase remark = null!;

    readonly PressGuard guard = new();
    string? code;

    /// <summary>The text put before the code when it is copied.</summary>
    [NotAuthored] public string Invitation { get; set; } = "";

    public void UI_Copy()
    {
        if (code is null) return;
        Desktop.Clipboard = $"{Invitation} {code}".Trim();
        remark.Set(copied);
    }

    public void UI_Add() => guard.Run(async () =>
    {
        string typed = otherCode.Value.Trim();
        if (typed == "") return;
        var adding = await Ask(async () =>
        {
            var answer = await BackendServerAdapter.ClientAPI.AddFriendAsync(typed);
            return answer.Error?.Code == ApiErrorCode.InvalidRequest ? null : BackendServerAdapter.Verified(answer);
        });
        if (!adding.Successful) return;
        if (adding.Result is null)
        {
            remark.Set(unknownCode);
            otherCode.Focus();
            return;
        }
        UI_ClosePopup_Confirm();
        if (FSM_HubWorld.IsOpen(UIPanelIds.Mailbox)) await UIPanelService.GetPanel<PNL_MailBox>(UIPanelIds.Mailbox).RefreshFriendsList();
    });

    public void UI_Close() => guard.IfIdle(UI_ClosePopup_Cancel);

    protected override void OnTurnOn()
    {
        (code, ownCode.Text, otherCode.Value) = (null, "…", "");
        remark.Set(ServerConnection.IsEmbedded ? alone : hint);
        ShowOwnCode().Forget();
    }

    async Task ShowOwnCode()
    {
        var account = await Ask(async () => BackendServerAdapter.Verified(await BackendServerAdapter.ClientAPI.GetAccountAsync()));
        if (account.Successful) ownCode.Text = code = account.Result!.FriendCode;
    }

    static Task<AsyncCall.AsyncResult<T>> Ask<T>(Func<Task<T>> call) =>
        AsyncCall.TryAllowRetry(call, FailureTexts.ServerSilent, FailureTexts.NoConnectionBody, allowCancel: true, rethrowException: false);
}
