using Engine;

namespace Larkspur.UIPanels;

/// <summary>Which panels the game has, and how the panel service sets them up.</summary>
public sealed class UIPanelSettings : SettingsAsset
{
    /// <summary>Whether canvases are measured for a wide screen or a tall one.</summary>
    public bool Landscape = true;

    /// <summary>False lets the main camera show the panels.</summary>
    public bool SpawnUICamera = true;

    public bool LockUICameraToMainCameraPos = true;

    /// <summary>Makes each panel when it is first shown, and destroys it when it is off. Popups need it to be false.</summary>
    public bool LoadPanelsOnDemand;

    public bool LogInstantiationTimes;

    /// <summary>Whether what is on screen after the start is the first step of the navigation history.</summary>
    public bool PushInitialState = true;

    public SceneObject? UICameraTemplate;

    /// <summary>For each panel that names no canvas of its own.</summary>
    public UICanvasSettings? DefaultCanvas;

    public PanelID StartupPanel;

    public List<UIPanelReference> PanelTemplates = [];
}
