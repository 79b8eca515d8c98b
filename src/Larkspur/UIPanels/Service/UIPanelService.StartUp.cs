using System.Collections;
using System.Diagnostics;
using Engine;

namespace Larkspur.UIPanels;

// Making the camera, the canvases and the panels.
public partial class UIPanelService
{
    [Authored] UIPanelSettings? settings;

    /// <summary>Holds the camera and the canvases.</summary>
    [Authored] Transform? panelContainer;

    [Authored] SafeAreaFitter? safeArea;

    readonly Dictionary<PanelID, UIPanelReference> panelReferenceLookup = [];

    /// <summary>Where panels go that are made when they are first shown.</summary>
    readonly Dictionary<PanelID, SceneObject> panelDisplayTargets = [];

    readonly Dictionary<UICanvasSettings, SceneObject> sharedCanvases = [];

    UIPanelSettings Settings => settings ?? throw new InvalidOperationException($"UIPanelSettings have not been set on panel manager ({Name})");

    Transform PanelContainer => panelContainer ?? throw new InvalidOperationException("panelContainer has not been set on UIPanelService");

    public virtual void InitEssentials()
    {
        var (known, container) = (Settings, PanelContainer);
        if (known.DefaultCanvas == null) throw new InvalidOperationException("DefaultCanvas has not been set on UIPanelSettings");
        UICamera = known.SpawnUICamera ? SpawnUICamera(container) : Camera.Main;
        foreach (var reference in known.PanelTemplates) Register(reference);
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
            ? template.Instantiate(_container.Object).GetComponent<Camera>() ?? throw new InvalidOperationException($"UICameraTemplate \"{template.Name}\" has no camera")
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

    /// <summary>Makes a panel known, and makes it, unless that waits until it is shown.</summary>
    /// <param name="_panelId">Takes the place of the id that the template has; so several panels may share one template.</param>
    public void Register(UIPanelReference _reference, PanelID? _panelId = null)
    {
        var template = _reference.GetPanel();
        if (template == null) throw new InvalidOperationException($"Unable to load a UI Panel from {_reference}");
        var id = _panelId ?? template.PanelId;
        if (id == PanelID.None) throw new InvalidOperationException($"{template.Name} has no assigned panel id");
        if (loadedPanelLookup.TryGetValue(id, out var other))
            throw new InvalidOperationException($"Duplicate panel ids. Two panel templates ({other.Name} and {template.Name}) are both using the panel id '{id}'");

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
                EngineLog.Info($"{nameof(UIPanelService)}@ Finished instantiating panel {panel.Name}, took {(long)Stopwatch.GetElapsedTime(start).TotalMilliseconds}ms");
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

    /// <summary>The object that holds a panel: the child of a canvas that is the panel's own or shared by all with the same settings.</summary>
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
