using Engine;
using Larkspur.UIPanels;

namespace Larkspur.Tests.UIPanels;

public sealed class PanelServiceTests : PanelTest
{
    static string Names(IEnumerable<PanelID> ids) => string.Join(" ", ids.Order());

    void StartFour()
    {
        AddPanel<NotedPanel>("Header", ("ignoreAutoHide", true));
        AddPanel<NotedPanel>("Hub", ("panelTags", new List<PanelTag> { "HubWorld" }));
        AddPanel<NotedPanel>("Mail", ("panelTags", new List<PanelTag> { "HubWorld", "Letters" }));
        AddPanel<NotedPanel>("Store");
        Settings.StartupPanel = "Store";
        StartPanels();
    }

    [Fact]
    public void Showing_a_panel_alone_hides_the_others()
    {
        StartFour();
        Panels.Show(Header);
        Panels.Show(new PanelTag("HubWorld"));
        Assert.Equal("Header Hub Mail Store", Names(Panels.ActivePanels));
        Panels.ShowOnly(new PanelTag("Letters"));
        Assert.Equal("Header Mail", Names(Panels.ActivePanels));
        // Panels that open as another one closes stay: only those open at the time of the call are hidden.
        Panels.GetPanel(Mail).ThenShow(Hub);
        Panels.ShowOnly(Store);
        Assert.Equal("Header Hub Store", Names(Panels.ActivePanels));
        Panels.TransitionMultiple(["Mail", "Hub"], ["Hub", "Store"]);
        Assert.Equal("Header Hub Mail", Names(Panels.ActivePanels));
        Panels.HideAllExcept(Hub);
        Assert.Equal("Hub", Names(Panels.ActivePanels));
    }

    [Fact]
    public void The_panel_history_leads_back_one_step_at_a_time_or_straight_to_a_panel()
    {
        StartFour();
        Panels.ShowOnly(Hub, true);
        Panels.Show(Header, true);
        var buttons = new SceneObject("Buttons").AddComponent<UIPanelNavigation>();
        Set(buttons, "panelToSwitchTo", Mail);
        buttons.SwitchPanels();
        Assert.True(Panels.PanelIsActive(Mail));
        buttons.NavigateBack();
        Assert.Equal("Header Hub", Names(Panels.ActivePanels));
        Panels.NavigateBackTo(Store);
        Assert.Equal("Store", Names(Panels.ActivePanels));
        Assert.Equal("No panel sets pushed to navigation", Assert.Throws<InvalidOperationException>(Panels.NavigateBack).Message);
        Assert.Equal("No panel found in nav history with id: Hub",
            Assert.Throws<InvalidOperationException>(() => Panels.NavigateBackTo(Hub)).Message);
    }

    [Fact]
    public void Panels_can_be_created_on_demand_and_destroyed_when_hidden()
    {
        AddPanel<NotedPanel>("Store");
        Settings.LoadPanelsOnDemand = true;
        StartPanels();
        Assert.Throws<InvalidOperationException>(() => Panels.GetPanel(Store));
        var first = Panels.Show(Store);
        Panels.Hide(Store);
        Assert.True(first.IsDestroyed);
        Assert.Equal("On", Panels.Show(Store).CurrentState);
        Assert.DoesNotContain(Log, line => line.Kind != LogKind.Info);
    }

    [Fact]
    public void The_interface_camera_follows_the_main_camera()
    {
        var main = new SceneObject("Camera") { Tag = Camera.MainTag }.AddComponent<Camera>();
        AddPanel<NotedPanel>("Store");
        StartPanels();
        main.Transform.Position = new(3, 4, -10);
        main.OrthographicSize = 7;
        Step(1);
        Assert.Equal((main.Transform.Position, 7f, Layer.UI),
            (Panels.UICamera!.Transform.Position, Panels.UICamera.OrthographicSize, Panels.UICamera.Layers));
        Assert.Equal(new(1920, 1080), Panels.GetPanel(Store).Transform.Parent!.Object.Rect!.Size
            * new System.Numerics.Vector2(1920f / Screen.Width, 1080f / Screen.Height)
            * Panels.GetPanel(Store).GetComponentInParent<Canvas>(true)!.ScaleFactor);
    }

    [Theory]
    [InlineData("Store", "Store", "Duplicate panel ids. Two panel templates (Store and Store) are both using the panel id 'Store'")]
    [InlineData("Store", "", " has no assigned panel id")]
    public void Panel_templates_with_duplicate_or_missing_ids_are_refused(string first, string second, string message)
    {
        AddPanel<NotedPanel>(first);
        AddPanel<NotedPanel>(second);
        Assert.Contains(message, Assert.ThrowsAny<Exception>(StartPanels).Message);
    }
}
