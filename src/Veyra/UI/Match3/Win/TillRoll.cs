using Larkspur.Events;
using Veyra.Core;
using Veyra.Events;
using Veyra.Store;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>A roll that comes out of the till row by row, and is torn off. The buttons follow its torn edge.</summary>
public sealed class TillRoll : Component
{
    const float RowSeconds = 0.16f, TearSeconds = 0.3f;

    /// <summary>As long as its rows. It hangs in a mask that starts at the till's slot.</summary>
    [Authored] RectTransform paper = null!;
    [Authored] CanvasGroup paperGroup = null!;
    [Authored] RectTransform buttons = null!;

    /// <summary>The paper length at which the till stands where its template puts it. With less paper it stands lower.</summary>
    [Authored] float longestPaper;

    /// <summary>How much of the paper is out, from 0 to 1, and how far it has fallen.</summary>
    float fed, fallen;

    /// <summary>Takes the paper back into the till.</summary>
    public void Reset()
    {
        (fed, fallen, paperGroup.Alpha) = (0, 0, 1);
        Object.SetActive(true);
        buttons.Object.SetActive(false);
    }

    public async Task Feed(CancellationToken cancel)
    {
        int rows = paper.Children.Count(row => row.Object.ActiveSelf);
        await Wait.Seconds(RowSeconds, cancel);
        for (int row = 1; row <= rows; row++)
        {
            EventManager.Fire("Till_Feed", this);
            await Tween.To(() => fed, value => fed = value, (float)row / rows, RowSeconds).WithEase(Ease.OutQuad).Wait(cancel);
        }
        buttons.Object.SetActive(true);
        buttons.LocalScale = new(0.7f);
        _ = buttons.TweenScale(1, 0.2f).WithEase(Ease.OutBack);
    }

    public async Task TearOff(CancellationToken cancel)
    {
        EventManager.Fire("Till_Tear", this);
        buttons.Object.SetActive(false);
        var fall = Tween.To(() => 0, value => (fallen, paperGroup.Alpha) = (value * 160, 1 - value), 1f, TearSeconds);
        await fall.WithEase(Ease.InQuad).Wait(cancel);
        Object.SetActive(!IsEndless);
    }

    protected override void LateUpdate()
    {
        float length = paper.Size.Y;
        paper.AnchoredPosition = new(0, (1 - fed) * length - fallen);
        buttons.AnchoredPosition = new(0, -length);
        Object.Rect!.AnchoredPosition = new(0, Math.Min(0, (length - longestPaper) / 2));
    }
}

/// <summary>The pig beside the till. The level's credits drop into it, or bounce off when it is full.</summary>
public sealed class RewardPiggyBank : Component
{
    [Authored] Label rewardPiggyBankCoinTokens = null!;
    [Authored] Animator piggyBankAnimator = null!;

    /// <summary>It looks full once it holds enough to be bought.</summary>
    [Authored] Image pig = null!;
    [Authored] Sprite emptyPig = null!, fullPig = null!;

    /// <summary>Says that it is full.</summary>
    [Authored] SceneObject piggyBankCreditLossFX = null!;

    public void Show(int nextLevel)
    {
        Object.SetActive(PiggyBankService.CanDisplay && nextLevel > VeyraServerSettings.Settings.PiggyBankSettings.EnabledFromLevel);
        if (!Object.ActiveSelf) return;
        rewardPiggyBankCoinTokens.Text = $"+ {LevelFlow.RewardPiggyBankCoinTokens}";
        pig.Sprite = PiggyBankService.CanPurchase ? fullPig : emptyPig;
        piggyBankCreditLossFX.SetActive(PiggyBankService.IsFull);
        piggyBankAnimator.SetTrigger(PiggyBankService.IsFull ? "StraightToFull" : "GainCoins");
        EventManager.Fire("PiggyBankAnimation", this);
    }

    /// <summary>Once it has been emptied from here, it has nothing left to show.</summary>
    protected override void Awake() => EventManager.Listen<PiggyBankClaimedEvent>(() => Object.SetActive(false), this);
}
