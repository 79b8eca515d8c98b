using Larkspur.UIPanels;

namespace Veyra.UI;

/// <summary>Base of the game's screens.</summary>
public abstract class UIPanel_Validated : UIPanel
{
    protected sealed override void OnInit() => OnInit_Validated();

    /// <summary>The place to set up, and to check what the template has to name.</summary>
    protected virtual void OnInit_Validated() { }
}

/// <summary>Base of the game's popups.</summary>
public abstract class UIPanel_Popup_Validated : UIPanel_Popup
{
    protected sealed override void OnInit() => OnInit_Validated();

    /// <inheritdoc cref="UIPanel_Validated.OnInit_Validated"/>
    protected virtual void OnInit_Validated() { }
}
