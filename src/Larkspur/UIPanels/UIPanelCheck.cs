using Engine;

namespace Larkspur.UIPanels;

/// <summary>Finds panels that the game can't show: in no list, without an id, or with that of another.</summary>
sealed class UIPanelCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        var listed = ContentCheck.FindAll<UIPanelSettings>().SelectMany(settings => settings.AllPanels)
            .Select(reference => reference.template_value).OfType<UIPanel>().ToList();
        foreach (var panel in listed.Where(panel => panel.PanelId == PanelID.None))
            yield return ContentCheck.FaultOf(panel.Object, "This panel is in a list, and needs a panelId by which it is shown.");
        foreach (var second in listed.GroupBy(panel => panel.PanelId).Where(same => same.Key != PanelID.None).SelectMany(same => same.Skip(1)))
            yield return ContentCheck.FaultOf(second.Object, $"Another panel has the panelId {second.PanelId} already.");

        foreach (var template in ContentCheck.FindTemplates().Except(listed.Select(panel => panel.Object)).Except(ContentCheck.FindBases()))
            if (template.GetComponent<UIPanel>() != null)
                yield return ContentCheck.FaultOf(template, "The game can't show this panel: add it to the panels.json of its folder, and that to screens/panels.json.");
    }
}
