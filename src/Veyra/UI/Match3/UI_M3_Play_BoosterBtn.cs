using System.Globalization;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Utilities;
using Veyra.Core;
using Veyra.Events;
using Veyra.Match3;

namespace Veyra.UI;

/// <summary>Arms one of the boosters that are used during a level, and shows how many the player has.</summary>
public sealed class UI_M3_Play_BoosterBtn : BaseBehaviour
{
    [Authored] BoosterType boosterType;
    [Authored] Image? boosterButtonBackground;
    [Authored] Sprite? boosterSelectedBackground;
    [Authored] Label? boosterCount;
    [Authored] Animator? boosterAnimator;

    Sprite? boosterUnselectedBackground;

    static Match3BoosterService Boosters => Service.Get<Match3BoosterService>();

    bool IsArmed => Boosters.EnabledBooster == boosterType;

    /// <summary>The button was pressed: arms the booster, or puts it back.</summary>
    public void UI_ToggleBooster()
    {
        boosterButtonBackground.Required(this);
        if (!Service.Get<Match3Service>().IsPlayingLevel) return;
        bool puts = IsArmed || Boosters.BoosterIsActive || Boosters.GetTotalOwnedBooster(boosterType) < 1;
        Boosters.SetEnabledBooster(puts ? null : boosterType);
    }

    public void RefreshCountLabel()
    {
        int owned = Boosters.GetTotalOwnedBooster(boosterType);
        if (boosterCount != null) boosterCount.Text = owned == int.MaxValue ? "<size=170%>∞" : owned.ToString(CultureInfo.InvariantCulture);
    }

    public void RefreshSelectedUI() => ShowArmed(IsArmed);

    protected override void Awake()
    {
        if (boosterType is not (BoosterType.Stapler or BoosterType.SpiralBomb or BoosterType.Wildcard))
            throw new InvalidOperationException($"The selected booster type {Name} is not supported.");
        boosterUnselectedBackground = boosterButtonBackground.OrNull()?.Sprite;
        EventManager.Listen<M3_Play_BoosterToggledEvent>(RefreshSelectedUI, this);
    }

    protected override void OnEnable()
    {
        RefreshCountLabel();
        ShowArmed(false);
    }

    void ShowArmed(bool isArmed)
    {
        if (boosterButtonBackground != null) boosterButtonBackground.Sprite = isArmed ? boosterSelectedBackground : boosterUnselectedBackground;
        boosterAnimator.OrNull()?.SetBool("armed", isArmed);
    }
}
