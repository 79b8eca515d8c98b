using System.Numerics;
using Larkspur.Events;
using Larkspur.GameFramework;
using Larkspur.Localisation;
using Larkspur.UIPanels;
using Larkspur.Utilities;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>Pops up in front of an actor, and says how a score has changed.</summary>
public sealed class ActorNotice : Component
{
    /// <summary>The texts, sound and look of a gain or a loss.</summary>
    public sealed class Direction
    {
        /// <summary>For a small, a medium and a large change.</summary>
        public LocID[] texts = [];

        public string cue = "";
        public Sprite? icon;
        public Color colour = Color.White;
    }

    const int SmallChangeScore = 10, MediumChangeScore = 20;
    const float HideSeconds = 0.2f;

    [Authored] UILocLabelBase textRef = null!;
    [Authored] Image iconRef = null!;
    [Authored] Direction positive = new(), negative = new();

    Tween hiding;

    public void Show(int points, params LocSubstring[] substitutes)
    {
        hiding.Kill();
        var direction = points >= 0 ? positive : negative;
        int size = Math.Abs(points) switch { <= SmallChangeScore => 0, <= MediumChangeScore => 1, _ => 2 };
        textRef.Set(direction.texts[size], substitutes);
        (textRef.TextColour, iconRef.Sprite) = (direction.colour, direction.icon);
        Object.SetActive(true);
        EventManager.Fire(direction.cue, this);
    }

    public void Hide() => hiding = Transform.TweenScale(0, HideSeconds).WithEase(Ease.InBack).OnComplete(() => Object.SetActive(false));
}

/// <summary>A hint above the scene. Its animator brings it in.</summary>
public sealed class NarrativeTooltip : BaseBehaviour
{
    const float FadeDuration = 0.5f;

    /// <summary>How far it moves down for a row of purses. Next to a single one it stays up, clear of the faces.</summary>
    const float PursesHeight = 104;

    [Authored] Image? tooltipIconRef;
    [Authored] UILocLabelBase? tooltipLocRef;

    /// <summary>Seconds.</summary>
    [Authored] float defaultDisplayDelay = 2;

    Tween hiding;
    bool isBelowPurses;

    public void Show(LocStruct locStruct, Sprite? tooltipIcon, bool autoHide)
    {
        Hide();
        Object.SetActive(true);
        if (tooltipIcon != null) tooltipIconRef?.Sprite = tooltipIcon;
        tooltipLocRef?.Set(locStruct);
        if (!autoHide) return;
        var group = GetComponentInChildren<CanvasGroup>()!;
        hiding = Tween.To(() => 1f, alpha => group.Alpha = alpha, 0f, FadeDuration)
            .WithDelay(defaultDisplayDelay).WithOwner(this).OnComplete(Hide);
    }

    public void Hide()
    {
        hiding.Kill();
        Object.SetActive(false);
    }

    protected override void LateUpdate()
    {
        bool isCrowded = Service.Get<UIPanelService>().PanelIsActive(UIPanelIds.Currency)
            && PNL_Currency.Settings is { Coins: true, CoinTokens: true } or { Stars: true } or { Lives: true };
        if (isBelowPurses == isCrowded) return;
        isBelowPurses = !isBelowPurses;
        Object.Rect!.AnchoredPosition += new Vector2(0, isBelowPurses ? -PursesHeight : PursesHeight);
    }
}
