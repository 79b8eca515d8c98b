using Larkspur.Events;
using Larkspur.GameFramework;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>The pigeonholes: one tab for letters, and one for friends, who give and ask for hearts.</summary>
public sealed class PNL_MailBox : UIPanel_Validated
{
    [Authored] Toggle mailboxTabButton = null!, giftsNavButton = null!;
    [Authored] UI_Notifier mailboxTabNotifier = null!, pendingGiftNotifier = null!;
    [Authored] SceneObject mailboxContainer = null!, noNotificationContainer = null!, downloadingNotificationsContainer = null!;
    [Authored] UI_Notification notificationTemplate = null!;
    [Authored] SceneObject giftsContainer = null!, giftLoadingIcon = null!;
    [Authored] SceneObject giftInviteFriendsButton = null!, giftSocialLoginContainer = null!;

    /// <summary>Says that the friends couldn't be loaded, and offers a retry.</summary>
    [Authored] SceneObject giftFailureContainer = null!;

    [Authored] UI_FriendGiftListItem giftListItemTemplate = null!;

    readonly List<UI_Notification> letters = [];
    readonly List<UI_FriendGiftListItem> friendRows = [];
    CancellationTokenSource? cancelFriendsSource;
    double openScreenTime;

    /// <summary>One claim, gift or visit at a time.</summary>
    internal PressGuard Guard { get; } = new();

    static User Player => ServerService.User;

    public void UI_Close()
    {
        if (!Guard.IsBusy) UI_ClosePopup_Cancel();
    }

    public void UI_TabChanged()
    {
        mailboxContainer.SetActive(mailboxTabButton.Value);
        giftsContainer.SetActive(!mailboxTabButton.Value);
    }

    public void UI_InviteFriends()
    {
        EventManager.Fire(this, new SocialInviteEvent());
        Service.Get<SocialLoginService>().SendAppRequest();
    }

    public void UI_RefreshFriendsList() => RefreshFriendsList().Forget();

    public void RefreshMailboxNotifications()
    {
        var mail = Player.Notifications.MailboxNotifications.ToList();
        letters.Fill(mail.Count, notificationTemplate.Object, notificationTemplate.Transform.Parent!.Object);
        foreach (var (letter, one) in letters.Zip(mail)) letter.BindNotification(one, this, isFirst: one == mail[0]);
        downloadingNotificationsContainer.SetActive(false);
        noNotificationContainer.SetActive(mail is []);
        mailboxTabNotifier.ShowCount(mail.Count);
    }

    /// <summary>Asks the server who the friends are, and what they have sent.</summary>
    public async Task RefreshFriendsList()
    {
        cancelFriendsSource?.Cancel();
        var cancel = (cancelFriendsSource = new()).Token;
        bool isSignedIn = Service.Get<ServerService>().SocialLinkedAccountLoggedIn || Service.Get<SocialLoginService>().IsLoggedIn;
        ShowFriends(null);
        giftFailureContainer.SetActive(false);
        giftSocialLoginContainer.SetActive(!isSignedIn);
        giftLoadingIcon.SetActive(isSignedIn);
        if (!isSignedIn) return;
        var loading = await AsyncCall.Try(LoadFriends(cancel), false, AsyncCall.LoadingScreenType.None, false);
        if (cancel.IsCancellationRequested) return;
        giftLoadingIcon.SetActive(false);
        giftFailureContainer.SetActive(!loading.Successful);
        if (!loading.Successful) return;
        ShowFriends(loading.Result);
        if (!Guard.IsBusy) RefreshMailboxNotifications();
    }

    /// <summary>The record is up to date after a gift. Rows keep their order, so that no button moves from under the pointer.</summary>
    internal void RedrawFriends()
    {
        foreach (var row in friendRows.Where(row => row.Object.ActiveSelf)) row.Redraw();
        pendingGiftNotifier.ShowCount(Player.GiftedLives.TotalPendingGifts() + Player.GiftedLives.TotalPendingGiftRequests());
    }

    protected override void OnInit_Validated()
    {
        var signIn = giftSocialLoginContainer.GetComponentInChildren<UI_LoginButton>(includeInactive: true)!;
        signIn.OnAccountLogin += FSM_HubWorld.SwitchUserAccount;
        mailboxTabButton.Object.SetActive(FeatureToggles.MailboxEnabled);
        giftsNavButton.Object.SetActive(FeatureToggles.SocialFeaturesEnabled && FeatureToggles.SocialLoginEnabled);
    }

    protected override void OnTurnOn()
    {
        PNL_Currency.ToggleVisibleCurrencies(new() { Coins = true, CoinTokens = true, Lives = true, PlusIconsShowing = true });
        PNL_Currency.SetSettingsButtonVisibility(false);
        bool hasLetters = FeatureToggles.MailboxEnabled && Player.Notifications.MailboxNotifications.Any();
        bool showsLetters = hasLetters && FSM_HubWorld.FSM.PreviousState?.Name != "VisitFriend" || !giftsNavButton.Object.ActiveSelf;
        (showsLetters ? mailboxTabButton : giftsNavButton).Value = true;
        UI_TabChanged();
        if (FeatureToggles.MailboxEnabled) DownloadAndRefreshMailboxNotifications().Forget();
        RefreshFriendsList().Forget();
        openScreenTime = Clock.UnscaledTime;
        EventManager.Fire(this, new EnteredMailboxEvent());
    }

    protected override void OnTurnOff()
    {
        cancelFriendsSource?.Cancel();
        EventManager.Fire(this, new ExitMailboxEvent { ScreenTime = (float)(Clock.UnscaledTime - openScreenTime) });
    }

    async Task DownloadAndRefreshMailboxNotifications()
    {
        RefreshMailboxNotifications();
        if (!noNotificationContainer.ActiveSelf) return;
        noNotificationContainer.SetActive(false);
        downloadingNotificationsContainer.SetActive(true);
        await Player.DownloadNotifications(ignoreFailure: true);
        RefreshMailboxNotifications();
    }

    static async Task<List<IFriend>> LoadFriends(CancellationToken cancel)
    {
        await Task.WhenAll(Player.DownloadNotifications(ignoreFailure: true, cancel), Player.DownloadGiftedLives(cancel));
        List<IFriend> friends = [];
        await foreach (var friend in ServerService.Server.Social.GetFriends(cancel)) friends.Add(friend);
        return [.. friends.OrderBy(Player.GiftedLives.HasReceivedGift).ThenBy(Player.GiftedLives.HasReceivedGiftRequest)];
    }

    /// <param name="friends">Null while unknown. The last pigeonhole is an invitation, even if there are no friends yet.</param>
    void ShowFriends(List<IFriend>? friends)
    {
        friendRows.Fill(friends?.Count ?? 0, giftListItemTemplate.Object, giftListItemTemplate.Transform.Parent!.Object);
        foreach (var (row, friend) in friendRows.Zip(friends ?? [])) row.Bind(friend, this);
        giftInviteFriendsButton.SetActive(friends != null);
        giftInviteFriendsButton.Transform.SetAsLastSibling();
        RedrawFriends();
    }
}
