using Engine;
using Larkspur.GameFramework;

namespace Larkspur.UIPanels;

/// <summary>
/// Owns every panel. All are made at the start, switched off, and from then on shown and hidden through here alone: by id, by
/// tag, in sets, beside what is on screen or in its place.
/// </summary>
public partial class UIPanelService : Component, IServiceStandard
{
    readonly OrderedDictionary<PanelID, UIPanel> loadedPanelLookup = [];

    /// <summary>Whose templates carry a tag, in the order in which they were registered.</summary>
    readonly Dictionary<PanelTag, List<PanelID>> panelTagLookup = [];

    [NotAuthored] public Camera? UICamera { get; protected set; }

    /// <summary>The panels that were shown here and not hidden since.</summary>
    [NotAuthored] public PanelSet ActivePanels { get; protected set; } = [];

    public UIPanel GetPanel(PanelID _panelId) =>
        loadedPanelLookup.TryGetValue(_panelId, out var panel) ? panel : throw new InvalidOperationException($"No panel found with id: {_panelId}");

    public UIPanel GetPanel(PanelTag _tag) =>
        Find(panel => panel.HasTag(_tag)) ?? throw new InvalidOperationException($"No panel found with tag: {_tag}");

    public UIPanel GetPanel(PanelTag[] _tags) =>
        Find(panel => panel.HasTag(_tags)) ?? throw new InvalidOperationException("No panel found with any of the given tags");

    /// <summary>The first panel of a class, a base class or a contract.</summary>
    public T GetPanel<T>() where T : class =>
        Find(static panel => panel is T) as T ?? throw new InvalidOperationException($"No panel found that has exact type: {typeof(T).Name}");

    public T GetPanel<T>(PanelID _panelId) where T : class => (T)(object)GetPanel(_panelId);

    public T[] GetPanels<T>() where T : class => [.. loadedPanelLookup.Values.OfType<T>()];

    public UIPanel_Popup GetPopup(PanelID _panelId) =>
        GetPanel(_panelId) as UIPanel_Popup ?? throw new InvalidOperationException($"Panel {_panelId} is not of type {nameof(UIPanel_Popup)}");

    public T GetPopup<T>(PanelID _panelId) where T : class => (T)(object)GetPopup(_panelId);

    public bool PanelIsActive(PanelID _panelId) => GetPanel(_panelId).Object.ActiveSelf;

    public bool PanelIsActive<T>() where T : UIPanel => GetPanel<T>().Object.ActiveSelf;

    /// <summary>Whether any panel of a class is on screen: <see cref="UIPanel_Popup"/> asks for an open popup.</summary>
    public bool AnyPanelIsActive<T>() where T : class => Find(static panel => panel is T && panel.Object.ActiveSelf) != null;

    /// <summary>Whether any panel is just coming or going.</summary>
    public bool PanelsAnimating => Find(static panel => panel.IsAnimating) != null;

    /// <summary>A snapshot, so that panels may come and go while it is walked through.</summary>
    protected List<PanelID> GetActivePanelIds() => [.. ActivePanels];

    UIPanel? Find(Predicate<UIPanel> _fits)
    {
        for (int i = 0; i < loadedPanelLookup.Count; i++)
            if (_fits(loadedPanelLookup.GetAt(i).Value)) return loadedPanelLookup.GetAt(i).Value;
        return null;
    }
}
