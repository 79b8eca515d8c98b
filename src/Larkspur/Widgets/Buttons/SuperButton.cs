using Engine;

namespace Larkspur.Widgets;

/// <summary>
/// A button that swells or jumps when it is pressed, and keeps all others from being pressed meanwhile. Listen to
/// <see cref="onAnimStart"/> for the press or <see cref="onAnimFinish"/> for its end: the plain press event isn't raised.
/// </summary>
public partial class SuperButton : Button
{
    /// <summary>Game time at which buttons answer again; shared by all.</summary>
    static double cooldownEndTime;

    /// <summary>Normal follows game time, anything else the unscaled one.</summary>
    [Authored] AnimationUpdateMode updateMethod;

    [Authored] RectTransform? transformToAnimate;
    [Authored] AnimationTypes animationType = AnimationTypes.Scale;

    /// <summary>Over the press from 0 to 1: the factor of the size, the share of the way, and the opacity of the highlight.</summary>
    [Authored] AnimationCurve animCurveScale = new(new CurveKey(0, 1, 1, 1), new CurveKey(0.1f, 1.2f), new CurveKey(1, 1, -0.5f, -0.5f));
    [Authored] AnimationCurve animCurveMove = new(new CurveKey(0, 0, 1, 1), new CurveKey(0.1f, 1), new CurveKey(1, 0, -0.5f, -0.5f));
    [Authored] float animDuration = 0.2f;
    [Authored] float moveDistance = 10;
    [Authored] CanvasGroup? highlightCanvasGroup;
    [Authored] AnimationCurve animCurveHighlight = new(new CurveKey(0, 1), new CurveKey(0.5f, 0, -0.5f, 0), new CurveKey(1, 0));

    [Authored] DisableTypes disableType = DisableTypes.CanvasGroupAlpha;
    [Authored] CanvasGroup? disableCanvasGroup;
    [Authored] float disableCanvasGroupAlpha = 0.5f;
    [Authored] List<SceneObject> enableWhenInteractable = [], enableWhenNotInteractable = [];

    /// <summary>The sound that belongs to a press; <see cref="LarkspurAudioUITrigger"/> plays it.</summary>
    [Authored] string audioOnAnimStart = "UI_In";

    public AuthoredEvent onAnimStart = new(), onAnimFinish = new();

    [Authored] bool lockOtherButtonsDuringAnim = true;
    [Authored] float lockCooldownAfterAnim = 0.3f;

    public string AudioOnAnimStart => audioOnAnimStart;

    public override bool Interactable
    {
        get => base.Interactable;
        set
        {
            base.Interactable = value;
            RefreshInteractable(value);
        }
    }

    [ProgramLoad]
    static void EndCooldown() => cooldownEndTime = 0;

    protected override void OnEnable()
    {
        base.OnEnable();
        RefreshInteractable(Interactable);
    }

    /// <summary>Shows whether the button answers.</summary>
    public void RefreshInteractable(bool interactable)
    {
        if (disableType == DisableTypes.CanvasGroupAlpha)
        {
            if (disableCanvasGroup != null) disableCanvasGroup.Alpha = interactable ? 1 : disableCanvasGroupAlpha;
        }
        else if (disableType == DisableTypes.HierarchySwap)
        {
            foreach (var thing in enableWhenInteractable) thing.OrNull()?.SetActive(interactable);
            foreach (var thing in enableWhenNotInteractable) thing.OrNull()?.SetActive(!interactable);
        }
    }
}
