using System.Runtime.CompilerServices;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.Utilities;
using Veyra.CharacterCreator;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>A card that shows one reward. It lies face up; <see cref="Show"/> lets it grow with its back up and turn over.</summary>
public abstract class RewardCard_Base : BaseBehaviour
{
    public enum AnimationState { Idle = 0, Animating = 1 }

    public static readonly int TurnOnPropId = Animator.Hash("TurnOn");

    [Authored] Animator? animator;

    Action? onRevealCompleted;

    public Reward? Reward { get; private set; }

    public AnimationState AnimState { get; private set; }

    /// <summary>It has a reward, and hasn't been hidden since.</summary>
    public bool IsActive { get; private set; }

    /// <summary>Checks that the template names all parts.</summary>
    public virtual void Initialise() => Check(animator);

    public virtual void SetData(Reward _reward) => (Reward, IsActive) = (_reward, true);

    public virtual void Show(Action? _onRevealCompleted = null)
    {
        Object.SetActive(true);
        onRevealCompleted = _onRevealCompleted;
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

    protected void Check(EngineObject? _part, [CallerArgumentExpression(nameof(_part))] string _field = "")
    {
        if (_part != null) return;
        throw new InvalidOperationException($"{GetType().Name}: {_field} has not been assigned to SceneObject [{Name}]. Please assign it.");
    }
}

/// <summary>A card with a picture and an amount. A reward of nothing leaves it as it is.</summary>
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

    public override void SetData(Reward _reward)
    {
        if (_reward.Amount <= 0) return;
        base.SetData(_reward);
        var look = string.IsNullOrEmpty(_reward.Id) ? new(null, _reward.Amount) : FindLook(_reward);
        if (look.Sprite is not null) iconImgRef!.Sprite = look.Sprite;
        amountTextRef!.Set(look.Text);
    }

    protected abstract RewardLook FindLook(Reward _reward);
}

public sealed class RewardCard_Currency : RewardCard_Counted
{
    public string? CurrencyCode => Reward?.Id;

    protected override RewardLook FindLook(Reward _reward) => RewardLook.OfCurrency(_reward.Id, _reward.Amount);
}

/// <summary>Also for what lasts a while: timed boosters and endless hearts.</summary>
public sealed class RewardCard_Booster : RewardCard_Counted
{
    [Authored] Image? paper;
    [Authored] Sprite? boosterPaper, heartsPaper;

    public string? BoosterItemID => Reward?.Id;

    protected override RewardLook FindLook(Reward _reward)
    {
        var images = RewardImageSettings.Current;
        var look = RewardLook.OfItem(_reward.Id, _reward.Amount)
            ?? new(images.GetItemSprite(_reward.Id) ?? images.GetChestSprite(), _reward.Amount);
        if (paper != null) paper.Sprite = look.IsHearts ? heartsPaper : boosterPaper;
        return look;
    }
}

/// <summary>A card whose picture has to be made first. A wheel turns until it is there.</summary>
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

    public override void SetData(Reward _reward)
    {
        base.SetData(_reward);
        standardContainer!.SetActive(!_reward.Premium);
        premiumContainer!.SetActive(_reward.Premium);
        ShowIcon(_reward).Forget();
    }

    protected abstract Task<Sprite?> LoadIcon(Reward _reward);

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
    protected override async Task<Sprite?> LoadIcon(Reward _reward)
    {
        var icon = await Service.Get<UIIconService>().GetEnvironmentIcon(_reward.Id);
        if (icon is null) EngineLog.Error($"Failed to get environment info for decoration id: {_reward.Id}", this);
        return icon;
    }
}

/// <summary>Something to wear. Whatever such a card has shown is marked as new in the wardrobe.</summary>
public sealed class RewardCard_Style : RewardCard_Rendered
{
    /// <summary>In pixels.</summary>
    public const int IconSize = 256;

    protected override async Task<Sprite?> LoadIcon(Reward _reward)
    {
        var icon = await Service.Get<UIIconService>().GetStyleIcon(_reward.Id, IconSize);
        if (Service.Get<CharacterCustomisationService>().GetStyleDataFromStyleId(_reward.Id, out _, out _, out var style))
            style.NeedsNotificationMark = true;
        return icon;
    }
}
