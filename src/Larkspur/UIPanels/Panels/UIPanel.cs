using Engine;
using Larkspur.GameFramework;

namespace Larkspur.UIPanels;

/// <summary>
/// Base of every screen and popup. The panel service makes, shows and hides it; subclasses override the hooks, which run as it
/// comes and goes.
/// </summary>
public partial class UIPanel : Component
{
    /// <summary>What a popup is closed with; its buttons may give any other word.</summary>
    public const string PopupResult_Confirm = "Confirm", PopupResult_Cancel = "Cancel";

    [Authored] PanelID panelId;
    [Authored] List<PanelTag> panelTags = [];

    /// <summary>Stays when the service shows another panel alone.</summary>
    [Authored] bool ignoreAutoHide;

    [Authored] UICanvasSettings? customCanvas;

    /// <summary>Gives it a canvas that no other panel is on, at <see cref="sortingOrder"/>.</summary>
    [Authored] bool useOwnCanvas;

    [Authored] int sortingOrder;
    [Authored] bool disableInputDuringTurnOnTransitions = true;
    [Authored] bool disableInputDuringTurnOffTransitions = true;

    /// <summary>Lets it be shown while other services still start.</summary>
    [Authored] bool initialiseImmediately;

    public AuthoredEvent OnPanelShown = new(), OnPanelHidden = new(), OnPanelOff = new();

    public PanelID PanelId { get => panelId; internal set => panelId = value; }
    public IReadOnlyList<PanelTag> PanelTags => panelTags;
    public bool IgnoreAutoHide => ignoreAutoHide;
    public UICanvasSettings? CustomCanvas => customCanvas;
    public bool UseOwnCanvas => useOwnCanvas;
    public bool InitialiseImmediately => initialiseImmediately;
    public int SortingOrder => sortingOrder;

    /// <summary>While set, showing and hiding it does nothing at all.</summary>
    [NotAuthored] public bool Locked { get; set; }

    public UIPanelService UIPanelService => Service.Get<UIPanelService>();

    public bool HasTag(PanelTag _tag)
    {
        foreach (var tag in panelTags)
            if (tag == _tag) return true;
        return false;
    }

    public bool HasTag(PanelTag[] _tags) => Array.Exists(_tags, HasTag);

    /// <summary>Lets its controls answer, or not; panels that never block input have no such switch.</summary>
    public void SetInteractable(bool _interactable)
    {
        if (panelCanvasGroup != null) panelCanvasGroup.Interactable = _interactable;
    }

    /// <summary>Once, while the panel is still switched off.</summary>
    protected virtual void OnInit() { }

    /// <summary>It is switched on and about to appear.</summary>
    protected virtual void OnTurnOn() { }

    /// <summary>It has appeared, and answers to the player.</summary>
    protected virtual void OnShown() { }

    /// <summary>It is about to disappear.</summary>
    protected virtual void OnTurnOff() { }

    /// <summary>It has disappeared and is switched off.</summary>
    protected virtual void OnHidden() { }

    /// <summary>Somebody showed it, even if it was there already.</summary>
    protected virtual void OnShowCalled() { }

    /// <summary>Somebody hid it, even if it was gone already.</summary>
    protected virtual void OnHideCalled() { }
}
