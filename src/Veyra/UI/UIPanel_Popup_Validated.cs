using Larkspur.UIPanels;

namespace Veyra.UI;

/// <summary>Base of the game's popups.</summary>
public abstract class UIPanel_Popup_Validated : UIPanel_Popup
{
    protected sealed override void OnInit() => OnInit_Validated();

    /// <inheritdoc cref="UIPanel_Validated.OnInit_Validated"/>
    protected virtual void OnInit_Validated() { }
}
