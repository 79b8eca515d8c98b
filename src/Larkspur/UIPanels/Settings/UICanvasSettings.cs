using System.Numerics;
using Engine;

namespace Larkspur.UIPanels;

/// <summary>One canvas that panels share, or that each of them gets a copy of.</summary>
public sealed class UICanvasSettings : SettingsAsset
{
    static readonly Vector2 wide = new(1920, 1080), tall = new(1080, 1920);

    [Authored] SortingLayer sortingLayer = SortingLayer.Default;
    [Authored] int sortingOrder;

    /// <summary>False draws the canvas over everything that cameras show.</summary>
    [Authored] bool screenSpaceCameraMode = true;

    /// <summary>Whether its controls hear the pointer.</summary>
    [Authored] bool hasGraphicRaycaster = true;

    [Authored] bool affectedBySafeArea = true;
    [Authored] bool hasCanvasScaler = true;

    /// <summary>On screens of other shapes: 0 keeps the width, 1 the height.</summary>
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
