using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>
/// Marks a panel that covers others until it is closed. The last one opened comes to the front of its canvas, and only the
/// frontmost one reacts to Escape.
/// </summary>
public sealed class ModalPanel : Component
{
    /// <summary>The order of the canvas for errors and for the quit confirmation.</summary>
    const int AlertOrder = 250;

    static readonly Key[] closingKeys = [Key.Escape, Key.Space, Key.Enter];
    static readonly List<ModalPanel> open = [];

    /// <summary>What Escape and the close button do. If empty, the player has to choose an answer.</summary>
    public AuthoredEvent close = new();

    /// <summary>Whether its only button just closes it. Space and Enter then do the same.</summary>
    public bool isNotice;

    /// <summary>Whether the purses stay bright above it.</summary>
    public bool showsPurses;

    /// <summary>The sorting order of its canvas.</summary>
    public int CanvasOrder { get; private set; }

    /// <summary>The frontmost one, if any is open.</summary>
    public static ModalPanel? Top => open.Count > 0 ? open[^1] : null;

    /// <summary>Whether it is drawn above lessons and transitions.</summary>
    public bool IsAlert => CanvasOrder >= AlertOrder;

    [ProgramLoad]
    static void ForgetAll() => open.Clear();

    /// <summary>Whether the frontmost panel is one that the thing isn't part of.</summary>
    public static bool Covers(Transform thing)
    {
        for (var part = thing; part is not null; part = part.Parent)
            if (part == Top?.Transform) return false;
        return Top is not null;
    }

    public void Close() => close.Invoke();

    protected override void OnEnable()
    {
        Transform.SetAsLastSibling();
        CanvasOrder = GetComponentInParent<Canvas>()?.SortingOrder ?? 0;
        open.Insert(open.FindLastIndex(other => other.CanvasOrder <= CanvasOrder) + 1, this);
    }

    protected override void OnDisable() => open.Remove(this);

    /// <summary>Runs late, so that an open list or a text field in the panel can take the key first.</summary>
    protected override void LateUpdate()
    {
        bool isAsked = Input.WasPressed(Key.Escape) || isNotice && (Input.WasPressed(Key.Space) || Input.WasPressed(Key.Enter));
        if (!isAsked || Top != this || GetComponent<UIPanel>() is { IsAnimating: true } || BackKey.IsHeldUp && !IsAlert) return;
        foreach (var key in closingKeys) Input.TakePress(key);
        Close();
    }
}

/// <summary>Escape for the screens below all popups: the home screen, a level, a scene.</summary>
public static class BackKey
{
    /// <summary>Whether a lesson or a transition is in the way.</summary>
    internal static bool IsHeldUp =>
        Service.TryGet<IFTUEService>() is { FTUEActive: true } || Service.TryGet<ILoadingTransitionService>() is { IsCovering: true };

    /// <summary>Whether Escape was pressed with nothing over the screen. True only for the first caller in a frame.</summary>
    public static bool Take() => Input.WasPressed(Key.Escape) && ModalPanel.Top is null && !IsHeldUp && Input.TakePress(Key.Escape);
}

/// <summary>Lets Escape close the panel on the same object with "Cancel".</summary>
public sealed class ClosePopupOnBackButton : Component
{
    protected override void Awake()
    {
        var modal = GetComponent<ModalPanel>() ?? Object.AddComponent<ModalPanel>();
        if (GetComponent<UIPanel>() is { } panel) modal.close.AddListener(panel.UI_ClosePopup_Cancel);
    }
}
