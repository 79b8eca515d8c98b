using Engine;
using Larkspur.Widgets;

namespace Larkspur.UIPanels;

/// <summary>Lets buttons switch between panels.</summary>
public class UIPanelNavigation : Component
{
    /// <summary>Whether the player can go back.</summary>
    [Authored] bool pushNavigationState = true;

    [Authored] PanelID panelToSwitchTo = "";
    [Authored] List<PanelID> panelsToShow = [], panelsToHide = [];

    static UIPanelService Panels => GameFramework.Service.Get<UIPanelService>();

    public void SwitchPanels() => Panels.ShowOnly(panelToSwitchTo, pushNavigationState);

    public void TransitionMultiple() => Panels.TransitionMultiple(panelsToShow, panelsToHide, pushNavigationState);

    public void NavigateBack() => Panels.NavigateBack();

    public void NavigateBackTo(string _panelId) => Panels.NavigateBackTo(new PanelID(_panelId));
}

/// <summary>Lets the back key (Escape) press a button.</summary>
public class AndroidBackButton : Component
{
    [Authored] SuperButton? superButton;

    protected override void Update()
    {
        if (Input.WasPressed(Key.Escape)) superButton.OrNull()?.OnClick();
    }
}
