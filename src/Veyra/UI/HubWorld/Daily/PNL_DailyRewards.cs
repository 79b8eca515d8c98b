using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Larkspur.Widgets;
using Veyra.Ads;
using Veyra.Core;
using Veyra.Server;
using Veyra.Services;

namespace Veyra.UI;

/// <summary>The daily rewards as a desk calendar: a week of presents, and larger ones for players who keep coming back.</summary>
public sealed class PNL_DailyRewards : UIPanel
{
    const float SecondsBeforeSpark = 0.5f, BarSeconds = 0.3f, SecondsToLook = 1.2f, FadeSeconds = 0.2f;

    /// <summary>The days that bring the larger presents. The last is also the length of the bar.</summary>
    public static readonly IReadOnlyList<int> MilestoneRewardDays = [7, 14, 21, 30];

    static readonly LocID claimText = -739041414, claimingText = -446768687, continueText = -776656673;

    [Authored] SceneObject claimButton = null!, x2ClaimButton = null!;
    [Authored] UILocLabelBase claimButtonLabel = null!;
    [Authored] ProgressBar daysBar = null!;
    [Authored] Label daysLabel = null!;
    [Authored] CanvasGroup canvasGroup = null!;

    /// <summary>The glow behind today's page. It is drawn below all pages.</summary>
    [Authored] SceneObject glow = null!;

    [Authored] FlyoutParticles flyoutParticles = new(), milestoneFlyoutParticles = new();

    readonly PressGuard guard = new();
    UI_DailyRewardCard[] cards = [];
    UI_DailyRewardMilestone[] milestones = [];
    UI_DailyRewardCard? nextRewardCard;
    CancellationTokenSource? opening;

    /// <summary>The claim succeeded, but there was no page to show it on.</summary>
    bool rewardClaimed;

    static DailyRewardsSettings Settings => VeyraServerSettings.Settings.DailyRewardSettings;
    static UserDailyReward Record => ServerService.User.SecondaryData.DailyReward;
    static IVeyraAdsService Ads => Service.Get<IVeyraAdsService>();

    public void UI_ClaimReward(bool doubleReward) => guard.Run(() => Claim(doubleReward));

    public void UI_Close() => guard.IfIdle(UI_ClosePopup_Cancel);

    public void HideAllMilestonePopups()
    {
        foreach (var milestone in milestones) milestone.SetPopupActive(false);
    }

    protected override void OnInit()
    {
        cards = [.. GetComponentsInChildren<UI_DailyRewardCard>(includeInactive: true)];
        milestones = [.. GetComponentsInChildren<UI_DailyRewardMilestone>(includeInactive: true)];
    }

    protected override void OnTurnOn()
    {
        (rewardClaimed, canvasGroup.Alpha) = (false, 1);
        PNL_Currency.Borrow(this, new() { Lives = true, Coins = true, CoinTokens = true });
        claimButtonLabel.Set(claimText);
        BindCards();
        int days = Record.DayAmt;
        for (int i = 0; i < milestones.Length; i++)
        {
            milestones[i].Object.SetActive(i < Settings.MilestoneRewards.Length);
            if (i < Settings.MilestoneRewards.Length) milestones[i].BindReward(Settings.MilestoneRewards[i], MilestoneRewardDays[i], days);
        }
        CountToday(days, (opening = new()).Token).Forget();
    }

    protected override void OnTurnOff() => opening?.Cancel();

    protected override void LateUpdate()
    {
        if (nextRewardCard != null) glow.Transform.Position = nextRewardCard.Transform.Position;
    }

    /// <summary>Rewards already claimed this week come first; the other pages continue through the list, which repeats.</summary>
    void BindCards()
    {
        var (rewards, taken) = (Settings.Rewards, Record.ClaimedRewards);
        nextRewardCard = taken.Length < rewards.Length ? cards.ElementAtOrDefault(taken.Length) : null;
        glow.SetActive(nextRewardCard != null);
        for (int i = 0; i < cards.Length; i++)
        {
            cards[i].Object.SetActive(i < rewards.Length);
            if (i >= rewards.Length) continue;
            var reward = rewards[((i + Record.NextRewardIndex - taken.Length) % rewards.Length + rewards.Length) % rewards.Length];
            if (i < taken.Length && reward.Id != taken[i].Id) reward = new() { Type = taken[i].Type, Id = taken[i].Id, Amount = 1 };
            cards[i].BindReward(reward, i + 1,
                i < taken.Length ? PrizeState.Taken : i == taken.Length ? PrizeState.Ready : PrizeState.Waiting);
        }
    }

    /// <summary>Flies a spark to the bar to count today, and only then shows the buttons.</summary>
    async Task CountToday(int daysBefore, CancellationToken cancel)
    {
        int today = daysBefore + 1, month = MilestoneRewardDays[^1];
        daysLabel.Text = $"{daysBefore}";
        daysBar.Show(daysBefore, month);
        claimButton.SetActive(false);
        x2ClaimButton.SetActive(false);
        await Wait.Seconds(SecondsBeforeSpark, cancel);
        if (nextRewardCard != null)
        {
            var sparkEnd = milestoneFlyoutParticles.EndTarget!.Object.Rect!;
            sparkEnd.AnchorMin = sparkEnd.AnchorMax = new(Math.Min(1f * today / month, 1), 0.5f);
            milestoneFlyoutParticles.StartTarget = nextRewardCard.Transform;
            await milestoneFlyoutParticles.SpawnFlyoutParticles(1, null, cancel);
        }
        cancel.ThrowIfCancellationRequested();
        daysLabel.Text = $"{today}";
        await daysBar.GrowTo(today, BarSeconds);
        cancel.ThrowIfCancellationRequested();
        if (Array.FindIndex(milestones, one => one.Object.ActiveSelf && one.TotalDaysToUnlock == today) is >= 0 and int reached)
        {
            milestones[reached].AwardMilestoneReward();
            await Wait.While(() => FSM_HubWorld.IsOpen(UIPopupIds.PopupPurchaseSuccessful), cancel);
            milestones.ElementAtOrDefault(reached + 1)?.SetUpGiftShakingAnimation();
        }
        claimButton.SetActive(true);
        x2ClaimButton.SetActive(Ads.RewardAdReady(AdPlacement.DailyRewardDoubleReward));
    }

    async Task Claim(bool isDoubled)
    {
        if (rewardClaimed)
        {
            UI_ClosePopup_Cancel();
            return;
        }
        if (isDoubled && !await Ads.ShowRewardAd(AdPlacement.DailyRewardDoubleReward)) return;
        HideAllMilestonePopups();
        claimButtonLabel.Set(claimingText);
        using var money = new MoneyOnItsWay();
        var claim = Service.Get<DailyRewardsService>().ClaimDailyReward(isDoubled);
        rewardClaimed = await AsyncCall.TryOrSay(claim, "Daily_NotTaken");
        claimButtonLabel.Set(rewardClaimed ? continueText : claimText);
        if (rewardClaimed) x2ClaimButton.SetActive(false);
        if (!rewardClaimed || (await claim)?.CloneThis() is not { } reward || nextRewardCard == null) return;
        claimButton.SetActive(false);
        if (isDoubled) reward.Amount *= 2;
        nextRewardCard.Reveal(reward);
        await Wait.Seconds(SecondsToLook);
        await Task.WhenAll(canvasGroup.FadeTo(0, FadeSeconds), FlyHome(reward, nextRewardCard, money));
        UI_ClosePopup_Confirm();
    }

    Task FlyHome(Reward reward, UI_DailyRewardCard card, MoneyOnItsWay money)
    {
        bool isMoney = reward.Type == RewardType.Currency;
        var sprite = isMoney ? Service.Get<UIIconService>().GetCurrencyIcon(reward.Id) : card.IconSprite;
        if (sprite == null) return Task.CompletedTask;
        flyoutParticles.SetSprite(sprite);
        (flyoutParticles.StartTarget, flyoutParticles.RandomRotation) = (card.Transform, reward.Amount < 2 ? 0 : 50);
        if (isMoney) return MoneyFlight.Fly(money, flyoutParticles, reward.Id, reward.Amount);
        bool isHearts = ServerService.GetCatalogItem(reward.Id)?.ItemClass == UserLives.InfiniteLivesItemClass;
        flyoutParticles.EndTarget = isHearts ? PNL_Currency.Instance.LivesContainer.Transform : PNL_Hub.HubInstance.PlayButtonTransform;
        (flyoutParticles.OnParticlesDestroyed, flyoutParticles.MaxParticles) = (null, reward.Amount);
        return flyoutParticles.SpawnFlyoutParticles(reward.Amount);
    }
}
