using System.Collections;
using System.Globalization;
using System.Numerics;
using Larkspur.Events;
using Larkspur.Tweening;
using Larkspur.Utilities;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.UI;

/// <summary>The coins of the end-of-round bonus fly here and are counted one by one.</summary>
public sealed class UIMatch3Currency : BaseBehaviour, ICurrencyUI
{
    /// <summary>The icon reaches its full shake after a third of a second of hits, and comes to rest as long after the last one.</summary>
    const float ShakeChangeRate = 3, ShakeFrequency = 5;

    const int FramesOfHit = 3;

    /// <summary>Appears when there are coins to count.</summary>
    [Authored] CanvasGroup? uiGroup;
    [Authored] TweenAnimator? uiRevealAnimator;
    [Authored] Label? currencyLabel;
    [Authored] RectTransform? currencyParticlesTarget;
    [Authored] RectTransform? icon;

    int currencyCount, maxCurrencyAmount = int.MaxValue;
    float shakeAmount;
    bool incrementingCash;

    public Vector2 GetUIPosition() => currencyParticlesTarget is { } target ? new(target.Position.X, target.Position.Y) : Vector2.Zero;

    public void IncrementCashCount(int amount)
    {
        if (!Object.ActiveInHierarchy) return;
        StartRoutine(CountUp(amount));
        EventManager.Fire(this, new EORCashIncrementedEvent());
    }

    public void CashHitUI()
    {
        if (Object.ActiveInHierarchy) StartRoutine(ShakeIcon());
    }

    public void SetMaxCurrency(int maxCurrency) => maxCurrencyAmount = maxCurrency;

    public void ResetUI()
    {
        if (uiGroup == null) throw Missing(nameof(uiGroup));
        if (uiRevealAnimator == null) throw Missing(nameof(uiRevealAnimator));
        if (currencyLabel == null) throw Missing(nameof(currencyLabel));
        if (currencyParticlesTarget is null) throw Missing(nameof(currencyParticlesTarget));
        uiGroup.Alpha = 0;
        ResetCurrency();
    }

    public void ResetCurrency()
    {
        maxCurrencyAmount = int.MaxValue;
        ShowCount(0);
    }

    /// <summary>Called if the level has something to pay.</summary>
    public void Show() => uiRevealAnimator.OrNull()?.Play();

    public void SetCurrency(int amount)
    {
        maxCurrencyAmount = amount;
        ShowCount(amount);
    }

    protected override void Update()
    {
        if (icon is null) return;
        float before = shakeAmount;
        shakeAmount = Math.Clamp(shakeAmount + (incrementingCash ? 1 : -1) * ShakeChangeRate * Clock.DeltaTime, 0, 1);
        if (shakeAmount > 0) icon.LocalScale = new(1 + shakeAmount * Noise.Perlin((float)Clock.Time * ShakeFrequency, 0));
        else if (before > 0) (icon.LocalScale, icon.LocalAngles) = (Vector3.One, Vector3.Zero);
    }

    IEnumerator CountUp(int amount)
    {
        for (int i = 0; i < amount; i++)
        {
            ShowCount(Math.Min(currencyCount + 1, maxCurrencyAmount));
            EventManager.Fire(this, new EORCashTickEvent());
            yield return null;
        }
    }

    IEnumerator ShakeIcon()
    {
        incrementingCash = true;
        for (int i = 0; i < FramesOfHit; i++) yield return null;
        incrementingCash = false;
    }

    void ShowCount(int count)
    {
        currencyCount = count;
        if (currencyLabel != null) currencyLabel.Text = count.ToString(CultureInfo.InvariantCulture);
    }

    InvalidOperationException Missing(string field) => new($"{field} is null on {Name}");
}
