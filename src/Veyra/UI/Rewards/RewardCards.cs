using System.Runtime.CompilerServices;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Utilities;
using Veyra.CharacterCreator;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>A card with one reward. By default it is face up; <see cref="Show"/> makes it grow face down and turn over.</summary>
public abstract class RewardCard_Base : BaseBehaviour
{
    public enum AnimationState { Idle = 0, Animating = 1 }

    public static readonly int TurnOnPropId = Animator.Hash("TurnOn");

    [Authored] Animator? animator;

    Action? onRevealCompleted;

    public Reward? Reward { get; private set; }

    public AnimationState AnimState { get; private set; }

    /// <summary>Whether it has a reward, and hasn't been hidden since.</summary>
    public bool IsActive { get; private set; }

    /// <summary>Checks that the template assigns all parts.</summary>
    public virtual void Initialise() => Check(animator);

    public virtual void SetData(Reward reward) => (Reward, IsActive) = (reward, true);

    public virtual void Show(Action? onRevealCompleted = null)
    {
        Object.SetActive(true);
        this.onRevealCompleted = onRevealCompleted;
        AnimState = AnimationState.Animating;
        animator!.SetBool(TurnOnPropId, true);
    }

    public void AnimEvent_RevealCompleted()
    {
        AnimState = AnimationState.Idle;
        var callback = onRevealCompleted;
        onRevealCompleted = null;
        callback?.Invoke();
    }

    public virtual void Hide()
    {
        Object.SetActive(false);
        IsActive = false;
    }

    protected void Check(EngineObject? part, [CallerArgumentExpression(nameof(part))] string field = "")
    {
        if (part != null) return;
        throw new InvalidOperationException($"{GetType().Name}: {field} has not been assigned to SceneObject [{Name}]. Please assign it.");
    }
}

/// <summary>A card with a picture and an amount. A reward without an amount leaves it unchanged.</summary>
public abstract class RewardCard_Counted : RewardCard_Base
{
    [Authored] Image? iconImgRef;
    [Authored] UILocLabelBase? amountTextRef;

    public override void Initialise()
    {
        Check(iconImgRef);
        Check(amountTextRef);
        base.Initialise();
    }

    public override void SetData(Reward reward)
    {
        if (reward.Amount <= 0) return;
        base.SetData(reward);
        var look = string.IsNullOrEmpty(reward.Id) ? new(null, reward.Amount) : FindLook(reward);
        if (look.Sprite is not null) iconImgRef!.Sprite = look.Sprite;
        amountTextRef!.Set(look.Text);
    }

    protected abstract RewardLook FindLook(Reward reward);
}

public sealed class RewardCard_Currency : RewardCard_Counted
{
    public string? CurrencyCode => Reward?.Id;

    protected override RewardLook FindLook(Reward reward) => RewardLook.OfCurrency(reward.Id, reward.Amount);
}

/// <summary>Also for timed boosters and endless hearts.</summary>
public sealed class RewardCard_Booster : RewardCard_Counted
{
    [Authored] Image? paper;
    [Authored] Sprite? boosterPaper, heartsPaper;

    public string? BoosterItemID => Reward?.Id;

    protected override RewardLook FindLook(Reward reward)
    {
        var images = RewardImageSettings.Current;
        var look = RewardLook.OfItem(reward.Id, reward.Amount)
            ?? new(images.GetItemSprite(reward.Id) ?? images.GetChestSprite(), reward.Amount);
        if (paper != null) paper.Sprite = look.IsHearts ? heartsPaper : boosterPaper;
        return look;
    }
}

/// <summary>A card whose picture has to be rendered first. It shows a loading wheel until then.</summary>
public abstract class RewardCard_Rendered : RewardCard_Base
{
    [Authored] SceneObject? standardContainer, premiumContainer;
    [Authored] Image? iconImgRef;
    [Authored] SceneObject? characterLoadingWheel;

    public override void Initialise()
    {
        Check(standardContainer);
        Check(premiumContainer);
        Check(iconImgRef);
        Check(characterLoadingWheel);
        base.Initialise();
    }

    public override void SetData(Reward reward)
    {
        base.SetData(reward);
        standardContainer!.SetActive(!reward.Premium);
        premiumContainer!.SetActive(reward.Premium);
        ShowIcon(reward).Forget();
    }

    protected abstract Task<Sprite?> LoadIcon(Reward reward);

    async Task ShowIcon(Reward reward)
    {
        characterLoadingWheel!.SetActive(true);
        iconImgRef!.Enabled = false;
        var icon = await LoadIcon(reward);
        if (IsDestroyed || Reward != reward) return;
        (iconImgRef.Sprite, iconImgRef.Enabled) = (icon, icon is not null);
        characterLoadingWheel.SetActive(false);
    }
}

/// <summary>A piece of furniture.</summary>
public sealed class RewardCard_EnvItem : RewardCard_Rendered
{
    protected override async Task<Sprite?> LoadIcon(Reward reward)
    {
        var icon = await Service.Get<UIIconService>().GetEnvironmentIcon(reward.Id);
        if (icon is null) EngineLog.Error($"Failed to get environment info for decoration id: {reward.Id}", this);
        return icon;
    }
}

/// <summary>A garment. Once shown on a card, it is marked as new in the wardrobe.</summary>
public sealed class RewardCard_Style : RewardCard_Rendered
{
    /// <summary>In pixels.</summary>
    public const int IconSize = 256;

    protected override async Task<Sprite?> LoadIcon(Reward reward)
    {
        var icon = await Service.Get<UIIconService>().GetStyleIcon(reward.Id, IconSize);
        if (Service.Get<CharacterCustomisationService>().GetStyleDataFromStyleId(reward.Id, out _, out _, out var style))
            style.NeedsNotificationMark = true;
        return icon;
    }
}
