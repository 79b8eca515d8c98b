using Larkspur.UIPanels;

namespace Larkspur.Tests.UIPanels;

/// <summary>A popup that records what happens to it.</summary>
public sealed class NotedPanel : UIPanel_Popup
{
    public static List<string> Notes = [];

    void Note(string what) => Notes.Add($"{PanelId} {what}");

    protected override void OnInit()
    {
        OnPanelShown.AddListener(() => Note("PanelShown"));
        OnPanelHidden.AddListener(() => Note("PanelHidden"));
        OnPanelOff.AddListener(() => Note("PanelOff"));
    }

    protected override void OnTurnOn() => Note($"OnTurnOn{(Object.ActiveSelf ? "" : " while off")}");
    protected override void OnShown() => Note("OnShown");
    protected override void OnTurnOff() => Note("OnTurnOff");
    protected override void OnHidden() => Note($"OnHidden{(Object.ActiveSelf ? " while on" : "")}");
    protected override void OnShowCalled() => Note("OnShowCalled");
    protected override void OnHideCalled() => Note("OnHideCalled");
}
