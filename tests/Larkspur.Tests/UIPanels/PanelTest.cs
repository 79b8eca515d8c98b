using Engine;
using Larkspur.GameFramework;
using Larkspur.UIPanels;

namespace Larkspur.Tests.UIPanels;

/// <summary>Starts the panel service with the test's own panels, and records what happens to them.</summary>
public abstract class PanelTest : LarkspurTest
{
    protected static readonly PanelID Header = "Header", Hub = "Hub", Loading = "Loading",
        Mail = "Mail", Nowhere = "Nowhere", Store = "Store";

    protected readonly List<string> Notes = [];
    protected readonly UIPanelSettings Settings = SettingsAsset.Create<UIPanelSettings>();

    protected UIPanelService Panels { get; private set; } = null!;

    protected PanelTest() => Settings.DefaultCanvas = SettingsAsset.Create<UICanvasSettings>("Screens");

    protected static void Set(object target, string field, object? value) =>
        AuthoredMembers.Of(target.GetType()).Get(field).Set(target, value);

    /// <summary>Adds a template; the object itself stays in the scene, inactive.</summary>
    protected T AddPanel<T>(string id, params (string Field, object Value)[] fields) where T : UIPanel, new()
    {
        var template = new SceneObject(id, isInterface: true);
        template.SetActive(false);
        var panel = template.AddComponent<T>();
        Set(panel, "panelId", new PanelID(id));
        foreach (var (field, value) in fields) Set(panel, field, value);
        Settings.PanelTemplates.Add(new UIPanelReference { template_value = panel });
        return panel;
    }

    protected void StartPanels()
    {
        NotedPanel.Notes = Notes;
        var template = new SceneObject("Panels");
        template.SetActive(false);
        Set(template.AddComponent<UIPanelService>(), "settings", Settings);
        Set(template.GetComponent<UIPanelService>()!, "panelContainer", template.Transform);
        var framework = SettingsAsset.Create<GameSettings>();
        framework.ServiceTemplates = [template];
        template.SetActive(true);
        var work = new ServiceProvider(framework, [typeof(UIPanelService)], includeTestServices: false,
            injectStaticDependencies: false).InitServicesAsync();
        for (int i = 0; i < 4; i++) Step(1, 0);
        Assert.True(work.IsCompletedSuccessfully, work.Exception?.Message);
        Panels = Service.Get<UIPanelService>();
    }

    protected string[] TakeNotes()
    {
        string[] taken = [.. Notes];
        Notes.Clear();
        return taken;
    }
}
