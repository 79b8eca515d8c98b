using Larkspur.GameFramework;
using Veyra.Server;
using Veyra.Store;

namespace Veyra.UI;

/// <summary>One of the store's two gifts: its button while it is available, and the time until the next one once it is taken.</summary>
public sealed class UI_StoreGift : Component
{
    const float TakenOpacity = .6f;

    [Authored] bool isForAd;
    [Authored] Image picture = null!;
    [Authored] Sprite ready = null!, taken = null!;
    [Authored] SceneObject rays = null!, button = null!;
    [Authored] PriceTag amount = null!;
    [Authored] UI_TimerDisplay timer = null!;
    [Authored] MoneyFlight flight = null!;

    readonly PressGuard guard = new();

    static StoreDailyRewardService Gifts => Service.Get<StoreDailyRewardService>();

    public void UI_Take() => guard.Run(() => flight.Pay(Take));

    public void Refresh()
    {
        bool waits = isForAd ? Gifts.AdRewardAvailable : Gifts.DailyRewardAvailable;
        Object.SetActive(!isForAd || Gifts.AdRewardEnabled);
        picture.Sprite = waits ? ready : taken;
        picture.Color = Color.White.WithAlpha(waits || ready != taken ? 1 : TakenOpacity);
        rays.SetActive(waits && !isForAd);
        button.SetActive(waits);
        amount.Object.SetActive(waits);
        amount.Show(Currency.CoinTokensCode, Gifts.RewardAmount);
        timer.Object.SetActive(!waits);

        // Just past the actual time, so that the gift is available when the timer ends.
        if (!waits && Object.ActiveSelf)
            timer.SetEndTime((isForAd ? Gifts.AdRewardRechargeTime : Gifts.DailyRewardRechargeTime).AddTicks(1));
    }

    async Task<bool> Take()
    {
        bool paid = await (isForAd ? Gifts.ClaimAdReward() : Gifts.ClaimDailyReward());
        Refresh();
        if (paid) _ = picture.Transform.PunchScale(new(.12f, -.14f, 0), .4f, vibrato: 5).WithUnscaledTime();
        return paid;
    }
}
