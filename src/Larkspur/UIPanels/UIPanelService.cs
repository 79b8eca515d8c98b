using System.Collections;
using System.Diagnostics;
using Engine;
using Larkspur.GameFramework;

namespace Larkspur.UIPanels;

/// <summary>
/// Owns every panel. Creates them all at the start, inactive; from then on only this service shows and hides them: by id, by tag or
/// in sets, in addition to those on screen or instead of them.
/// </summary>
public partial class UIPanelService : Component, IServiceStandard
{
    readonly OrderedDictionary<PanelID, UIPanel> loadedPanelLookup = [];

    /// <summary>The panels with each tag, in order of registration.</summary>
    readonly Dictionary<PanelTag, List<PanelID>> panelTagLookup = [];

    [NotAuthored] public Camera? UICamera { get; protected set; }

    /// <summary>The panels that were shown here and not hidden since.</summary>
    [NotAuthored] public PanelSet ActivePanels { get; protected set; } = [];

    public UIPanel GetPanel(PanelID _panelId) =>
        loadedPanelLookup.TryGetValue(_panelId, out var panel)
            ? panel
            : throw new InvalidOperationException($"No panel found with id: {_panelId}");

    public UIPanel GetPanel(PanelTag _tag) =>
        Find(panel => panel.HasTag(_tag)) ?? throw new InvalidOperationException($"No panel found with tag: {_tag}");

    public UIPanel GetPanel(PanelTag[] _tags) =>
        Find(panel => panel.HasTag(_tags)) ?? throw new InvalidOperationException("No panel found with any of the given tags");

    /// <summary>The first panel of a class, a base class or a contract.</summary>
    public T GetPanel<T>() where T : class =>
        Find(static panel => panel is T) as T
            ?? throw new InvalidOperationException($"No panel found that has exact type: {typeof(T).Name}");

    public T GetPanel<T>(PanelID _panelId) where T : class => (T)(object)GetPanel(_panelId);

    public T[] GetPanels<T>() where T : class => [.. loadedPanelLookup.Values.OfType<T>()];

    public UIPanel_Popup GetPopup(PanelID _panelId) =>
        GetPanel(_panelId) as UIPanel_Popup
            ?? throw new InvalidOperationException($"Panel {_panelId} is not of type {nameof(UIPanel_Popup)}");

    public T GetPopup<T>(PanelID _panelId) where T : class => (T)(object)GetPopup(_panelId);

    public bool PanelIsActive(PanelID _panelId) => GetPanel(_panelId).Object.ActiveSelf;

    public bool PanelIsActive<T>() where T : UIPanel => GetPanel<T>().Object.ActiveSelf;

    /// <summary>Whether any panel of a class is on screen. For any open popup, use <see cref="UIPanel_Popup"/>.</summary>
    public bool AnyPanelIsActive<T>() where T : class => Find(static panel => panel is T && panel.Object.ActiveSelf) != null;

    /// <summary>Whether any panel is appearing or disappearing.</summary>
    public bool PanelsAnimating => Find(static panel => panel.IsAnimating) != null;

    /// <summary>A copy, so that panels can be shown and hidden during the iteration.</summary>
    protected List<PanelID> GetActivePanelIds() => [.. ActivePanels];

    UIPanel? Find(Predicate<UIPanel> _fits)
    {
        for (int i = 0; i < loadedPanelLookup.Count; i++)
            if (_fits(loadedPanelLookup.GetAt(i).Value)) return loadedPanelLookup.GetAt(i).Value;
        return null;
    }

    // Creating the camera, the canvases and the panels.

    [Authored] UIPanelSettings? settings;

    /// <summary>Holds the camera and the canvases.</summary>
    [Authored] Transform? panelContainer;

    [Authored] SafeAreaFitter? safeArea;

    readonly Dictionary<PanelID, UIPanelReference> panelReferenceLookup = [];

    /// <summary>The parents of panels that are created only when they are shown.</summary>
    readonly Dictionary<PanelID, SceneObject> panelDisplayTargets = [];

    readonly Dictionary<UICanvasSettings, SceneObject> sharedCanvases = [];

    UIPanelSettings Settings =>
        settings ?? throw new InvalidOperationException($"UIPanelSettings have not been set on panel manager ({Name})");

    Transform PanelContainer => panelContainer ?? throw new InvalidOperationException("panelContainer has not been set on UIPanelService");

    public virtual void InitEssentials()
    {
        var (known, container) = (Settings, PanelContainer);
        if (known.DefaultCanvas == null) throw new InvalidOperationException("DefaultCanvas has not been set on UIPanelSettings");
        UICamera = known.SpawnUICamera ? SpawnUICamera(container) : Camera.Main;
        foreach (var reference in known.AllPanels) Register(reference);
        StartRoutine(RefreshSafeAreaNextFrame());
        foreach (var panel in Snapshot())
            if (panel.InitialiseImmediately || panel.PanelId == known.StartupPanel) panel.Init();
        if (known.StartupPanel != PanelID.None) Show(known.StartupPanel, false);
    }

    public virtual void InitFinal()
    {
        foreach (var panel in Snapshot())
            if (!panel.InitialiseImmediately && panel.PanelId != Settings.StartupPanel) panel.Init();
        if (Settings.PushInitialState) PushNavigationState();
    }

    UIPanel[] Snapshot() => [.. loadedPanelLookup.Values];

    Camera SpawnUICamera(Transform _container)
    {
        var camera = Settings.UICameraTemplate is { } template
            ? template.Instantiate(_container.Object).GetComponent<Camera>()
            ?? throw new InvalidOperationException($"UICameraTemplate \"{template.Name}\" has no camera")
            : SpawnDefaultUICamera();
        camera.FollowsMain = Settings.LockUICameraToMainCameraPos;
        return camera;
    }

    protected Camera SpawnDefaultUICamera()
    {
        var camera = new SceneObject("Camera_UI", PanelContainer.Object) { Layer = Layer.UI }.AddComponent<Camera>();
        (camera.Clear, camera.Layers, camera.OrthographicSize, camera.Order) = (CameraClear.Depth, Layer.UI, 5, 20);
        return camera;
    }

    /// <summary>Registers a panel. Creates it too, unless panels are created on demand.</summary>
    /// <param name="_panelId">Replaces the template's id, so that several panels can share one template.</param>
    public void Register(UIPanelReference _reference, PanelID? _panelId = null)
    {
        var template = _reference.GetPanel();
        if (template == null) throw new InvalidOperationException($"Unable to load a UI Panel from {_reference}");
        var id = _panelId ?? template.PanelId;
        if (id == PanelID.None) throw new InvalidOperationException($"{template.Name} has no assigned panel id");
        if (loadedPanelLookup.TryGetValue(id, out var other))
            throw new InvalidOperationException(
                $"Duplicate panel ids. Two panel templates ({other.Name} and {template.Name}) are both using the panel id '{id}'");

        var parent = CanvasFor(template);
        panelReferenceLookup[id] = _reference;
        if (Settings.LoadPanelsOnDemand)
        {
            var target = new SceneObject($"[Target] {template.Name} - {id}", parent, isInterface: true) { Layer = Layer.UI };
            target.Rect!.Fill();
            panelDisplayTargets[id] = target;
        }
        else
        {
            long start = Stopwatch.GetTimestamp();
            var panel = Create(_reference, id, parent);
            if (Settings.LogInstantiationTimes)
                EngineLog.Info($"{nameof(UIPanelService)}@ Finished instantiating panel {panel.Name}, "
                    + $"took {(long)Stopwatch.GetElapsedTime(start).TotalMilliseconds}ms");
        }
        foreach (var tag in template.PanelTags)
        {
            if (!panelTagLookup.TryGetValue(tag, out var tagged)) panelTagLookup.Add(tag, tagged = []);
            tagged.Add(id);
        }
        _reference.ReleasePanel();
    }

    /// <summary>Whether a panel with this id was registered.</summary>
    public bool IsKnown(PanelID _panelId) => panelReferenceLookup.ContainsKey(_panelId);

    UIPanel Create(UIPanelReference _reference, PanelID _panelId, SceneObject _parent)
    {
        var panel = _reference.InstantiatePanel(_parent);
        panel.Name = panel.Name.Replace("(Clone)", "");
        panel.PanelId = _panelId;
        loadedPanelLookup.Add(_panelId, panel);
        return panel;
    }

    /// <summary>The parent for a panel, on a canvas of its own or on one that all panels with the same canvas settings share.</summary>
    SceneObject CanvasFor(UIPanel _template)
    {
        var wanted = _template.CustomCanvas.OrNull() ?? Settings.DefaultCanvas!;
        if (!_template.UseOwnCanvas)
        {
            if (!sharedCanvases.TryGetValue(wanted, out var shared)) sharedCanvases.Add(wanted, shared = Build(wanted, out _));
            return shared;
        }
        var own = Build(wanted, out var canvas);
        canvas.Name += $" - {_template.Name}";
        canvas.SortingOrder = _template.SortingOrder;
        return own;
    }

    SceneObject Build(UICanvasSettings _canvas, out Canvas _built)
    {
        _built = _canvas.CreateCanvas(PanelContainer, UICamera, Settings);
        var offset = (RectTransform)_built.Transform.GetChild(0);
        if (_canvas.AffectedBySafeArea) safeArea.OrNull()?.Register(_built, offset);
        return offset.Object;
    }

    public IEnumerator RefreshSafeAreaNextFrame()
    {
        yield return null;
        safeArea.OrNull()?.Refresh();
    }
}
