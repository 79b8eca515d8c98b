using System.Numerics;
using Larkspur.Localisation;
using Veyra.Scripts;

namespace Veyra.UI;

/// <summary>A button in the home screen's menu. Scripts decide whether it is shown, is locked, or has something waiting.</summary>
public sealed class HubWorldButton : Component
{
    const float ExplainsSeconds = 3, LockDropSeconds = 0.45f, LockDrop = 70;

    static readonly LocID lockedText = "OpensInChapter";
    static readonly Color lockedTint = new(0.62f, 0.58f, 0.72f);

    [Authored] Image icon = null!, padlock = null!;
    [Authored] UI_Notifier notifier = null!;
    [Authored] SceneObject lockedPopup = null!;
    [Authored] UILocLabelBase lockedDescriptionLabel = null!;

    /// <summary>The script function that names the chapter in which the button unlocks.</summary>
    [Authored] string infoScriptID = "";

    /// <summary>What a press does while it isn't locked.</summary>
    [Authored] internal AuthoredEvent pressed = new();

    string? buttonInfo;
    bool notifierActive;

    /// <summary>The padlock stays until the player is there to see it fall.</summary>
    bool wasLocked;

    double explainsUntil;

    [NotAuthored] public bool IsLocked { get; private set; }

    public void SetActive(bool active) => Object.SetActive(active);

    public void SetUnlocked(bool unlocked)
    {
        IsLocked = !unlocked;
        if (IsLocked) ShowPadlock();
        else lockedPopup.SetActive(false);
        SetNotifier(notifierActive);
    }

    public void SetNotifier(bool active) => notifier.ToggleNotifier((notifierActive = active) && !IsLocked);

    public void UI_Pressed()
    {
        if (IsLocked) OnLockedClick();
        else pressed.Invoke();
    }

    protected override void LateUpdate()
    {
        if (lockedPopup.ActiveSelf && Clock.UnscaledTime > explainsUntil) lockedPopup.SetActive(false);
        if (wasLocked && !IsLocked && FSM_HubWorld.InMainMenu && ModalPanel.Top is null && !BackKey.IsHeldUp) DropPadlock();
    }

    void OnLockedClick()
    {
        buttonInfo ??= EmbeddedScriptService.ExecuteCustom<string, int>(infoScriptID).Item1 ?? "";
        lockedPopup.SetActive(true);
        lockedDescriptionLabel.Set(lockedText, [buttonInfo]);
        explainsUntil = Clock.UnscaledTime + ExplainsSeconds;
        lockedPopup.Transform.LocalScale = new(0.6f);
        lockedPopup.Transform.TweenScale(1, 0.18f).WithEase(Ease.OutBack);
    }

    void ShowPadlock()
    {
        wasLocked = true;
        padlock.Object.SetActive(true);
        (icon.Color, padlock.Color) = (lockedTint, Color.White);
    }

    void DropPadlock()
    {
        wasLocked = false;
        icon.Color = Color.White;
        icon.Transform.PunchScale(new(0.25f), LockDropSeconds, 4);
        var hangs = padlock.Object.Rect!.AnchoredPosition;
        Tween.To(() => 0f, Fall, 1f, LockDropSeconds).WithEase(Ease.InQuad).WithOwner(this);

        void Fall(float share)
        {
            padlock.Color = Color.White.WithAlpha(1 - share);
            padlock.Object.Rect!.AnchoredPosition = share < 1 ? hangs - new Vector2(0, LockDrop * share) : hangs;
            padlock.Object.SetActive(share < 1);
        }
    }
}

/// <summary>Moves its object to another place on screens that are too narrow for the usual one.</summary>
public sealed class NarrowScreenPlace : Component
{
    /// <summary>The parent's width below which it moves, and by how much.</summary>
    [Authored] float narrowerThan = 1800;

    [Authored] Vector2 shift;

    bool isShifted;

    protected override void LateUpdate()
    {
        if (Object.Rect is not { Parent: RectTransform parent } own || isShifted == parent.Size.X < narrowerThan) return;
        isShifted = !isShifted;
        own.AnchoredPosition += isShifted ? shift : -shift;
    }
}
