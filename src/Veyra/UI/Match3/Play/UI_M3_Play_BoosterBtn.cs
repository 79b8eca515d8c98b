using System.Globalization;
using Larkspur.Events;
using Larkspur.Localisation;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;
using static Veyra.Match3.LevelServices;

namespace Veyra.UI;

/// <summary>Arms one of the boosters used during a level, and shows how many the player has. With none left, it sells more.</summary>
public sealed class UI_M3_Play_BoosterBtn : BaseBehaviour
{
    [Authored] BoosterType boosterType;
    [Authored] Image? boosterButtonBackground;
    [Authored] Sprite? boosterSelectedBackground;
    [Authored] Label boosterCount = null!;
    [Authored] Animator? boosterAnimator;
    [Authored] SceneObject countContainer = null!, addContainer = null!, lockedContainer = null!;
    [Authored] UILocLabelBase unlockLevelLabel = null!;

    /// <summary>Faded while locked.</summary>
    [Authored] CanvasGroup tool = null!;

    /// <summary>Says what to do with it while it is armed.</summary>
    [Authored] SceneObject armedHint = null!;

    /// <summary>Replaces arming, if the template assigns anything.</summary>
    public AuthoredEvent alternativeAction = new();

    readonly PressGuard guard = new();
    Sprite? boosterUnselectedBackground;

    /// <summary>From this story level on, it is always unlocked.</summary>
    public int UnlockLevel => boosterType switch
    {
        BoosterType.Stapler => LevelSettings.HeelBoosterUnlockLevel,
        BoosterType.SpiralBomb => LevelSettings.SpiralBoosterUnlockLevel,
        BoosterType.Wildcard => LevelSettings.WildcardBoosterUnlockLevel,
        _ => 0,
    };

    /// <summary>A booster that the player got early can be used, but not in lessons.</summary>
    public bool Locked => StoryLevel < UnlockLevel && (Owned < 1 || Lessons.FTUEActive || Lessons.LevelHasFTUE(StoryLevel));

    int Owned => BoosterService.GetTotalOwnedBooster(boosterType);

    bool IsArmed => BoosterService.EnabledBooster == boosterType;

    /// <summary>Handles a press: arms the booster, or disarms it.</summary>
    public void UI_ToggleBooster()
    {
        boosterButtonBackground.Required(this);
        if (Locked || !FSM_Match3.IsIn("PlayLevel")) return;
        if (IsArmed || BoosterService.BoosterIsActive) BoosterService.ClearEnabledBooster();
        else if (Owned < 1)
        {
            BoosterService.ClearEnabledBooster();
            guard.Run(OpenInGameBoosterPurchasePopup);
        }
        else if (alternativeAction.HasListeners) alternativeAction.Invoke();
        else BoosterService.SetEnabledBooster(boosterType);
    }

    /// <summary>Uses it on the middle of the board.</summary>
    public void UI_ActivateImmediately()
    {
        if (Owned < 1 || LevelFlow.BoardController?.BoardState.Tiles is not { } tiles) return;
        BoosterService.SetEnabledBooster(boosterType);
        LevelFlow.BoardUI!.SetPendingTap(new(tiles.Width / 2, tiles.Height / 2));
    }

    public async Task OpenInGameBoosterPurchasePopup()
    {
        await PNL_Popup_BoosterBuy.Instance.SetBoosterBundle(boosterType).Ask();
        RefreshCountLabel();
    }

    public void RefreshCountLabel()
    {
        var (isLocked, owned) = (Locked, Owned);
        lockedContainer.SetActive(isLocked);
        countContainer.SetActive(!isLocked && owned > 0);
        addContainer.SetActive(!isLocked && owned == 0);
        tool.Alpha = isLocked ? 0.3f : 1;
        unlockLevelLabel.SetSubstituteStrings(UnlockLevel.ToString(CultureInfo.InvariantCulture));
        boosterCount.Text = owned.ToString(CultureInfo.InvariantCulture);
    }

    public void RefreshSelectedUI() => ShowArmed(IsArmed);

    protected override void Awake()
    {
        if (boosterType is not (BoosterType.Stapler or BoosterType.SpiralBomb or BoosterType.Wildcard))
            throw new InvalidOperationException($"The selected booster type {Name} is not supported.");
        boosterUnselectedBackground = boosterButtonBackground.OrNull()?.Sprite;
        EventManager.Listen<M3_Play_BoosterToggledEvent>(RefreshSelectedUI, this);
    }

    protected override void OnEnable() => ShowArmed(false);

    void ShowArmed(bool isArmed)
    {
        if (boosterButtonBackground != null)
            boosterButtonBackground.Sprite = isArmed ? boosterSelectedBackground : boosterUnselectedBackground;
        boosterAnimator.OrNull()?.SetBool("armed", isArmed);
        armedHint.SetActive(isArmed);
    }
}
