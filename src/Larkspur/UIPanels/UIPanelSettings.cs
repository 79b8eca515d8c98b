using System.Numerics;
using Engine;

namespace Larkspur.UIPanels;

/// <summary>Which panels the game has, and how the panel service sets them up.</summary>
public sealed class UIPanelSettings : SettingsAsset
{
    /// <summary>Whether canvases are designed for a landscape screen or a portrait one.</summary>
    public bool Landscape = true;

    /// <summary>If false, the main camera shows the panels.</summary>
    public bool SpawnUICamera = true;

    public bool LockUICameraToMainCameraPos = true;

    /// <summary>Creates each panel when it is shown, and destroys it when it is off. Must be false for popups.</summary>
    public bool LoadPanelsOnDemand;

    public bool LogInstantiationTimes;

    /// <summary>Whether the panels on screen after the start are the first step of the navigation history.</summary>
    public bool PushInitialState = true;

    public SceneObject? UICameraTemplate;

    /// <summary>For panels that don't specify a canvas.</summary>
    public UICanvasSettings? DefaultCanvas;

    public PanelID StartupPanel;

    public List<UIPanelReference> PanelTemplates = [];

    /// <summary>Further panels, which each feature lists itself.</summary>
    public List<UIPanelList> PanelLists = [];

    /// <summary>In drawing order, for panels on the same canvas.</summary>
    public IEnumerable<UIPanelReference> AllPanels =>
        PanelTemplates.Concat(PanelLists.SelectMany(list => list.Panels).Select(panel => new UIPanelReference { template_value = panel }));
}

/// <summary>The screens and popups of one feature.</summary>
public sealed class UIPanelList : SettingsAsset
{
    public List<UIPanel> Panels = [];
}

/// <summary>Where the panel service finds a panel's template.</summary>
public struct UIPanelReference()
{
    public UIPanelReferenceType type;
    public UIPanel? template_value;
    public AssetReferenceUIPanel assets_value = new();

    public readonly UIPanel? GetPanel() => type == UIPanelReferenceType.Template ? template_value : throw Unexpected();

    /// <summary>Creates an inactive copy, so that none of its components wakes yet.</summary>
    public readonly UIPanel InstantiatePanel(SceneObject _parent) =>
        type == UIPanelReferenceType.Template ? template_value!.Instantiate(_parent, inactive: true) : throw Unexpected();

    /// <summary>Releases the template once the panel is registered; a direct one lives as long as the settings.</summary>
    public readonly void ReleasePanel()
    {
        if (type != UIPanelReferenceType.Template)
            throw new InvalidOperationException($"Unhandled panel reference type {type}, unable to release source asset");
    }

    public readonly void ReleaseInstance(UIPanel _panel)
    {
        if (type != UIPanelReferenceType.Template)
            throw new InvalidOperationException($"Unhandled panel reference type {type}, unable to release instance of {_panel}");
        EngineObject.Destroy(_panel.OrNull()?.Object);
    }

    readonly InvalidOperationException Unexpected() => new($"Unexpected reference type set {type}");

    public override readonly string ToString() => $"{(type == UIPanelReferenceType.Template ? template_value : null)} [{type}]";

    public enum UIPanelReferenceType { Template = 0 }
}

/// <summary>Identifies a panel's template in remote content. Nothing loads panels from there yet.</summary>
public sealed class AssetReferenceUIPanel
{
    public string m_AssetGUID = "", m_SubObjectName = "", m_SubObjectType = "";
}

/// <summary>One canvas that panels share, or that each of them gets a copy of.</summary>
public sealed class UICanvasSettings : SettingsAsset
{
    static readonly Vector2 wide = new(1920, 1080), tall = new(1080, 1920);

    [Authored] SortingLayer sortingLayer = SortingLayer.Default;
    [Authored] int sortingOrder;

    /// <summary>If false, the canvas is drawn over everything that cameras show.</summary>
    [Authored] bool screenSpaceCameraMode = true;

    /// <summary>Whether its controls receive pointer events.</summary>
    [Authored] bool hasGraphicRaycaster = true;

    [Authored] bool affectedBySafeArea = true;
    [Authored] bool hasCanvasScaler = true;

    /// <summary>On screens with another aspect ratio: 0 keeps the width, 1 the height.</summary>
    [Authored] float scalerMatchWidthHeight = 0.5f;

    public bool AffectedBySafeArea => affectedBySafeArea;

    /// <summary>Builds the canvas with one child, "Offset", that holds its panels and may be fitted into the safe area.</summary>
    public Canvas CreateCanvas(Transform _container, Camera? _renderCamera, UIPanelSettings _panelSettings)
    {
        var holder = new SceneObject(Name, _container.Object, isInterface: true) { Layer = Layer.UI };
        if (hasCanvasScaler)
        {
            var scaler = holder.AddComponent<CanvasScaler>();
            scaler.ReferenceResolution = _panelSettings.Landscape ? wide : tall;
            scaler.MatchWidthOrHeight = scalerMatchWidthHeight;
        }
        var canvas = holder.AddComponent<Canvas>();
        canvas.Camera = _renderCamera;
        canvas.SortingLayer = screenSpaceCameraMode ? sortingLayer : SortingLayer.Overlay;
        canvas.SortingOrder = sortingOrder;
        canvas.TakesInput = hasGraphicRaycaster;
        new SceneObject("Offset", holder, isInterface: true) { Layer = Layer.UI }.Rect!.Fill();
        return canvas;
    }
}
