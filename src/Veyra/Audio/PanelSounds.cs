using Larkspur.UIPanels;

namespace Veyra.Sound;

/// <summary>Lets the panel on the same object be heard as it comes and goes.</summary>
public sealed class PanelSounds : Component
{
    protected override void Awake()
    {
        if (GetComponent<UIPanel>() is not { } panel) return;
        panel.OnPanelShown.AddListener(() => Audio.Play("Panel_Open"));
        panel.OnPanelHidden.AddListener(() => Audio.Play("Panel_Close"));
    }
}
