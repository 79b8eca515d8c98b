using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>A friend's pigeonhole: send a heart, ask for one or accept one, or go and visit.</summary>
public sealed class UI_FriendGiftListItem : Component
{
    const float NoticeSeconds = 2.5f;

    static readonly LocID sentOne = "Friend_SentOne", needsOne = "Friend_NeedsOne";
    static readonly LocID heartsFull = "Friend_HeartsFull", heartsEndless = "Friend_HeartsEndless";

    [Authored] Label friendName = null!;
    [Authored] UILocLabelBase news = null!, unableToClaimLabel = null!;
    [Authored] UI_SocialProfilePicture socialProfilePicture = null!;
    [Authored] SceneObject sendGiftButton = null!, giftSentOverlay = null!, giftRequestedContainer = null!;
    [Authored] SceneObject requestGiftButton = null!, giftAskedOverlay = null!;
    [Authored] SceneObject giftAcceptableOverlay = null!, unableToClaimContainer = null!;

    IFriend friend = null!;
    PNL_MailBox mailbox = null!;
    double noticeUntil;

    static User Player => ServerService.User;

    public void Bind(IFriend friend, PNL_MailBox mailbox)
    {
        (this.friend, this.mailbox, friendName.Text) = (friend, mailbox, PlainText.NameOf(friend.Name));
        socialProfilePicture.SetProfilePicture(friend);
        unableToClaimContainer.SetActive(false);
    }

    public void UI_SendGift() => Act(async () =>
    {
        if (await Call(() => Player.GiftFriendLife(friend))) EventManager.Fire(this, new GiftedLifeSentEvent());
    });

    /// <summary>Accepts a heart if the friend has sent one, otherwise asks for one.</summary>
    public void UI_AcceptGift() => Act(async () =>
    {
        if (Player.GiftedLives.HasReceivedGift(friend)) await Accept();
        else if (await Call(() => Player.RequestGift(friend))) EventManager.Fire(this, new GiftedLifeRequestedEvent());
    });

    public void UI_Visit() => mailbox.Guard.Run(() => Service.Get<VisitFriendsService>().VisitFriend(friend));

    internal void Redraw()
    {
        var gifts = Player.GiftedLives;
        bool hasSent = gifts.HasRecentlyGiftedLife(friend), hasAsked = gifts.HasRecentlyRequestedGift(friend);
        bool giftWaits = gifts.HasReceivedGift(friend), isAskedFor = gifts.HasReceivedGiftRequest(friend);
        sendGiftButton.SetActive(!hasSent);
        giftSentOverlay.SetActive(hasSent);
        giftRequestedContainer.SetActive(isAskedFor);
        giftAcceptableOverlay.SetActive(giftWaits);
        requestGiftButton.SetActive(!giftWaits && !hasAsked);
        giftAskedOverlay.SetActive(!giftWaits && hasAsked);
        news.Object.SetActive(giftWaits || isAskedFor);
        news.Set(giftWaits ? sentOne : needsOne);
    }

    protected override void Update()
    {
        if (unableToClaimContainer.ActiveSelf && Clock.UnscaledTime > noticeUntil) unableToClaimContainer.SetActive(false);
    }

    /// <summary>Accepts the friend's heart, or leaves it for later if it would be wasted now.</summary>
    async Task Accept()
    {
        var lives = Player.CoreData.Lives;
        bool isTaken = false;
        if (lives.CanRechargeLife() && !lives.HasInfiniteLives && !await Call(async () => isTaken = await Player.AcceptGift(friend)))
            return;
        if (isTaken)
        {
            EventManager.Fire(this, new GiftedLifeAcceptedEvent());
            return;
        }
        unableToClaimContainer.SetActive(true);
        unableToClaimLabel.Set(lives.HasInfiniteLives ? heartsEndless : heartsFull, [$"{UserLives.MaxRechargeableLives}"]);
        noticeUntil = Clock.UnscaledTime + NoticeSeconds;
    }

    void Act(Func<Task> action) => mailbox.Guard.Run(async () =>
    {
        await action();
        mailbox.RedrawFriends();
    });

    /// <returns>Whether the call succeeded. The player can cancel it, and is told if the server refuses.</returns>
    static async Task<bool> Call(Func<Task> call)
    {
        var result = await AsyncCall.TryAllowRetry(call, FailureTexts.ServerSilent, FailureTexts.NoConnectionBody,
            allowCancel: true, rethrowException: false);
        if (result.Error is CloudFunctionException) await AsyncCall.Tell("Mail_NotTaken");
        return result.Successful;
    }
}

/// <summary>A friend's picture, or their initial while there is none.</summary>
public sealed class UI_SocialProfilePicture : Component
{
    [Authored] Image profilePicture = null!;
    [Authored] Label defaultPicture = null!;

    IFriend? shown;

    public void SetProfilePicture(IFriend friend)
    {
        ResetProfilePicture();
        shown = friend;
        defaultPicture.Text = friend.Name?.EnumerateRunes().Select(letter => letter.ToString().ToUpperInvariant()).FirstOrDefault() ?? "?";
        Load(friend).Forget();
    }

    public void ResetProfilePicture()
    {
        shown = null;
        profilePicture.Object.SetActive(false);
        defaultPicture.Object.SetActive(true);
    }

    async Task Load(IFriend friend)
    {
        var picture = await Service.Get<SocialLoginService>().GetFriendProfilePicture(friend.SocialId);
        if (picture is null || IsDestroyed || shown != friend) return;
        profilePicture.Sprite = picture;
        profilePicture.Object.SetActive(true);
        defaultPicture.Object.SetActive(false);
    }
}
