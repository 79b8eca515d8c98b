using System.Numerics;
using Larkspur.Events;
using Larkspur.Localisation;
using Veyra.Core;
using Veyra.Events;
using Veyra.Server;

namespace Veyra.UI;

/// <summary>One page of the calendar. Today's is larger, and can be pressed.</summary>
public sealed class UI_DailyRewardCard : Component
{
    const float TodayScale = 1.2f;

    static readonly Vector2 size = new(208, 336);
    static readonly LocID dayText = "Daily_Day", todayText = "Daily_Today";

    [Authored] Image background = null!;
    [Authored] Sprite defaultBackground = null!, preimumRewardBackground = null!, todayBackground = null!;
    [Authored] Prize prize = null!;
    [Authored] UILocLabelBase dayLabel = null!, count = null!;
    [Authored] Button button = null!;

    public Sprite? IconSprite => prize.Icon.Sprite;

    public void UI_DailyRewardClicked() => GetComponentInParent<PNL_DailyRewards>()!.UI_ClaimReward(false);

    public void BindReward(Reward reward, int day, PrizeState state)
    {
        bool isToday = state == PrizeState.Ready;
        background.Sprite = isToday ? todayBackground : reward.Premium ? preimumRewardBackground : defaultBackground;
        background.Transform.LocalScale = new(isToday ? TodayScale : 1);
        Object.Rect!.SizeDelta = size * (isToday ? TodayScale : 1);
        dayLabel.Set(isToday ? todayText : dayText, [$"{day}"]);
        button.Enabled = isToday;
        prize.Show(state);
        Show(reward);
        if (state == PrizeState.Taken) count.Object.SetActive(false);
    }

    /// <summary>Stamps it as taken, and shows what the player actually got.</summary>
    public void Reveal(Reward reward)
    {
        Show(reward);
        prize.Stamp();
        EventManager.Fire("DailyRewardRevealEvent", this);
    }

    void Show(Reward reward)
    {
        var look = reward.Type == RewardType.Currency
            ? RewardLook.OfCurrency(reward.Id, reward.Amount)
            : RewardLook.OfItem(reward.Id, reward.Amount);
        prize.Icon.Sprite = reward.Type == RewardType.Currency
            ? RewardImageSettings.Current.GetHeapSprite(reward.Id, reward.Amount)
            : WareLook.Picture(reward.Id) ?? look?.Sprite;
        count.Object.SetActive(look != null);
        if (look != null) count.Set(look.Value.CountText);
    }
}

/// <summary>A present on the bar of days. Until it is reached, pressing it shows what is inside.</summary>
public sealed class UI_DailyRewardMilestone : Component
{
    const float ShakeSeconds = 0.8f;

    [Authored] Label daysLabel = null!;
    [Authored] Image gift = null!;
    [Authored] Sprite shutSprite = null!, openSprite = null!;
    [Authored] UI_DailyRewardMilestonePopup milestonePopup = null!;

    Reward reward = new();

    /// <summary>Not counting today.</summary>
    int daysRemaining;

    [NotAuthored] public int TotalDaysToUnlock { get; private set; }

    public void BindReward(Reward reward, int daysToUnlock, int daysClaimed)
    {
        (this.reward, TotalDaysToUnlock, daysRemaining) = (reward, daysToUnlock, daysToUnlock - daysClaimed - 1);
        daysLabel.Text = $"{daysToUnlock}";
        gift.Sprite = daysClaimed >= daysToUnlock ? openSprite : shutSprite;
        SetPopupActive(false);
    }

    public void AwardMilestoneReward()
    {
        gift.Sprite = openSprite;
        EventManager.Fire(this, new DailyRewardMilestoneRewardEvent { RewardItemId = reward.Id, RewardAmount = reward.Amount });
    }

    public void SetUpGiftShakingAnimation() => gift.Transform.PunchScale(new(0.3f), ShakeSeconds, 6);

    public void SetPopupActive(bool activeSet) => milestonePopup.Object.SetActive(activeSet);

    public void UI_RewardIconClicked()
    {
        bool opens = daysRemaining > 0 && !milestonePopup.Object.ActiveSelf;
        GetComponentInParent<PNL_DailyRewards>()!.HideAllMilestonePopups();
        SetPopupActive(opens);
        if (opens) milestonePopup.RefreshUI(daysRemaining, reward);
    }
}

/// <summary>What a present on the bar contains, money first, and how many days remain.</summary>
public sealed class UI_DailyRewardMilestonePopup : Component
{
    static readonly LocID daysToGo = 586336200, lastDayToGo = "Daily_OneDayToGo";

    [Authored] UILocLabelBase remainingDaysLabel = null!;
    [Authored] UI_BoosterRewardDisplay lineTemplate = null!;

    readonly List<SceneObject> popupRewards = [];

    public void RefreshUI(int daysRemaining, Reward reward)
    {
        remainingDaysLabel.Set(daysRemaining == 1 ? lastDayToGo : daysToGo, [$"{daysRemaining}"]);
        foreach (var line in popupRewards) Destroy(line);
        popupRewards.Clear();
        List<BundledItem> contents = ServerService.GetCatalogItem(reward.Id) is { } bundle
            ? [.. bundle.BundleCurrencies, .. bundle.BundleItems]
            : [];
        foreach (var (id, amount) in contents is [] ? [new(reward.Id, reward.Amount)] : contents)
        {
            var line = lineTemplate.Object.Instantiate(lineTemplate.Transform.Parent!.Object);
            line.SetActive(true);
            line.GetComponent<UI_BoosterRewardDisplay>()!.Show(id, amount);
            popupRewards.Add(line);
        }
    }
}
