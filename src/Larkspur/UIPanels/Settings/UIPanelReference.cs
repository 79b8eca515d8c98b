using Engine;

namespace Larkspur.UIPanels;

/// <summary>Where the panel service finds a panel's template.</summary>
public partial struct UIPanelReference()
{
    public UIPanelReferenceType type;
    public UIPanel? template_value;
    public AssetReferenceUIPanel assets_value = new();

    public readonly UIPanel? GetPanel() => type == UIPanelReferenceType.Template ? template_value : throw Unexpected();

    /// <summary>Makes a copy that is switched off, so that none of its components has woken.</summary>
    public readonly UIPanel InstantiatePanel(SceneObject _parent) =>
        type == UIPanelReferenceType.Template ? template_value!.Instantiate(_parent, inactive: true) : throw Unexpected();

    /// <summary>Lets go of the template once the panel is known; a direct one lives as long as the settings.</summary>
    public readonly void ReleasePanel()
    {
        if (type != UIPanelReferenceType.Template) throw new InvalidOperationException($"Unhandled panel reference type {type}, unable to release source asset");
    }

    public readonly void ReleaseInstance(UIPanel _panel)
    {
        if (type != UIPanelReferenceType.Template) throw new InvalidOperationException($"Unhandled panel reference type {type}, unable to release instance of {_panel}");
        EngineObject.Destroy(_panel.OrNull()?.Object);
    }

    readonly InvalidOperationException Unexpected() => new($"Unexpected reference type set {type}");

    public override readonly string ToString() => $"{(type == UIPanelReferenceType.Template ? template_value : null)} [{type}]";
}
