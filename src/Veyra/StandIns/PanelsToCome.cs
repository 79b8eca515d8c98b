using System.Reflection;
using Engine;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Core;

namespace Veyra.UI;

/// <summary>
/// A stand-in: lets every id of the game open something. Ids whose screen is still to come share a plain one; a template that
/// screens/panels names takes its place.
/// </summary>
[DependsOn(typeof(UIPanelService))]
public sealed class PanelsToCome : IServiceAsync
{
    public string EssentialsLoadingMessage => "";
    public string FinalLoadingMessage => "";

    public async Task InitEssentials()
    {
        await Add(typeof(UIPanelIds), "screens/stand-ins/screen");
        await Add(typeof(UIPopupIds), "screens/stand-ins/popup");
    }

    public Task InitFinal() => Task.CompletedTask;

    static async Task Add(Type _table, string _template)
    {
        var panels = Service.Get<UIPanelService>();
        var shared = new UIPanelReference { template_value = await ContentCatalogue.LoadAsync<UIPanel>(_template) };
        foreach (var field in _table.GetFields(BindingFlags.Public | BindingFlags.Static))
            if (field.GetValue(null) is PanelID id && !panels.IsKnown(id)) panels.Register(shared, id);
    }
}
