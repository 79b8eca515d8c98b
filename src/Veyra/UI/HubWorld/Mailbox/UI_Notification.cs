using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Veyra.CharacterCreator;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>A letter in its pigeonhole. Its stamp shows the reward; a plain message has a seal instead.</summary>
public sealed class UI_Notification : Component
{
    const float SlideSeconds = 0.25f;

    static readonly LocID takeText = -739041414, readText = -1861434886;
    static readonly LocStruct untitled = new("Mail_Untitled");

    /// <summary>These support no markup, as their text may come from outside the game.</summary>
    [Authored] Label notificationText = null!, bodyText = null!;

    /// <summary>Only the first letter's button is green.</summary>
    [Authored] UILocLabelBase firstButtonLabel = null!, claimButtonLabel = null!;

    [Authored] RectTransform letter = null!;
    [Authored] SceneObject seal = null!, stamp = null!;
    [Authored] Image rewardIcon = null!;
    [Authored] UILocLabelBase rewardAmount = null!;
    [Authored] Sprite defaultIcon = null!;

    Notification? notification;
    PNL_MailBox mailbox = null!;
    double openScreenTime;

    string RewardId => (string?)notification!.Data["Id"] ?? "";
    int RewardAmount => (int?)notification!.Data["Amount"] ?? 0;

    public void BindNotification(Notification notification, PNL_MailBox mailbox, bool isFirst)
    {
        (this.notification, this.mailbox, letter.AnchoredPosition) = (notification, mailbox, Vector2.Zero);
        notificationText.Text = TextOf(notification.CustomTitle, notification.LocId);
        if (notificationText.Text == "") notificationText.Text = LocManager.GetTextViaLocHashID(untitled);
        Say(TextOf(notification.CustomMessage, notification.Message));
        bool bringsReward = notification.Type == NotificationType.Reward;
        firstButtonLabel.Transform.Parent!.Object.SetActive(isFirst);
        claimButtonLabel.Transform.Parent!.Object.SetActive(!isFirst);
        (isFirst ? firstButtonLabel : claimButtonLabel).Set(bringsReward ? takeText : readText);
        seal.SetActive(!bringsReward);
        stamp.SetActive(bringsReward);
        if (bringsReward) ShowReward().Forget();
    }

    public void UI_ClaimNotification() => mailbox.Guard.Run(async () =>
    {
        var claimed = notification ?? throw new InvalidOperationException("No notification set on UI_Notification");
        var report = new MailboxItemClaimedEvent
        {
            ScreenTime = (float)(Clock.UnscaledTime - openScreenTime),
            NotificationGUID = claimed.GUID,
            RewardId = RewardId,
            RewardAmount = RewardAmount,
        };
        if (!await AsyncCall.TryOrSay(ServerService.User.Notifications.ClearNotification(claimed), "Mail_NotTaken")) return;
        await letter.TweenAnchoredPosition(new(letter.Size.X, 0), SlideSeconds).WithEase(Ease.InQuad);
        mailbox.RefreshMailboxNotifications();
        EventManager.Fire(this, report);
    });

    protected override void OnEnable() => openScreenTime = Clock.UnscaledTime;

    /// <summary>The letter's own text in the player's language, else the text from the tables, else its own in any language.</summary>
    static string TextOf(Notification.CustomLocText[] own, string id)
    {
        var written = Array.FindAll(own, text => !string.IsNullOrWhiteSpace(text.Text));
        string language = LocManager.CurrentLanguage.ToString();
        return Array.Find(written, text => language.Equals(text.Language, StringComparison.OrdinalIgnoreCase)).Text
            ?? (string.IsNullOrEmpty(id) ? written.FirstOrDefault().Text ?? "" : LocManager.GetTextViaLocHashID(new LocStruct(id)));
    }

    void Say(string message)
    {
        bodyText.Text = message;
        bodyText.Object.SetActive(message != "");
    }

    /// <summary>A letter without text of its own names its reward.</summary>
    async Task ShowReward()
    {
        var (shown, item) = (notification, ServerService.GetCatalogItem(RewardId));
        bool isMoney = notification!.Data["Type"]?.ToObject<RewardType>() is null or RewardType.Currency && item is null;
        var look = isMoney ? RewardLook.OfCurrency(RewardId, RewardAmount) : LookOf(item);
        rewardIcon.Sprite = isMoney ? Service.Get<UIIconService>().GetCurrencyIcon(RewardId)
            : WareLook.Picture(RewardId) ?? look?.Sprite ?? defaultIcon;
        if (look != null) rewardAmount.Set(look.Value.CountText);
        else rewardAmount.SetTextDirectly("");
        if (item is null) return;
        if (bodyText.Text == "")
            Say(LocManager.GetTextViaLocHashID(new LocStruct(ServerService.GetItemLocId(item, ignoreIfMissing: true))));
        var garment = await Service.Get<StyleIconRenderService>().RenderStyleIcon(item);
        if (garment != null && notification == shown && !IsDestroyed) rewardIcon.Sprite = garment;
    }

    /// <summary>A bundle is represented by its first reward. A pack with its own picture, and a garment, have no amount.</summary>
    RewardLook? LookOf(ICatalogItem? item)
    {
        if (item is null || item.CustomData.ContainsKey("icon")) return null;
        bool isBundle = item.BundleItems.Count + item.BundleCurrencies.Count > 0;
        return isBundle ? EventPrize.LookOf(item) : RewardLook.OfItem(RewardId, RewardAmount);
    }
}
