using Larkspur.UIPanels;

namespace Veyra.UI;

/// <summary>Base of the game's screens.</summary>
public abstract class UIPanel_Validated : UIPanel
{
    protected sealed override void OnInit() => OnInit_Validated();

    /// <summary>For setup, and for checking the fields that the template has to assign.</summary>
    protected virtual void OnInit_Validated() { }
}

/// <summary>Base of the game's popups.</summary>
public abstract class UIPanel_Popup_Validated : UIPanel_Popup
{
    protected sealed override void OnInit() => OnInit_Validated();

    /// <inheritdoc cref="UIPanel_Validated.OnInit_Validated"/>
    protected virtual void OnInit_Validated() { }
}
