using Engine;

namespace Larkspur.UIPanels;

/// <summary>Finds panels that can't be shown, because they are in no list, have no id or share one, and ids that no panel has.</summary>
sealed class UIPanelCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        var listed = ContentCheck.FindAll<UIPanelSettings>().SelectMany(settings => settings.AllPanels)
            .Select(reference => reference.template_value).OfType<UIPanel>().ToList();
        foreach (var same in listed.GroupBy(panel => panel.PanelId))
            foreach (var panel in same.Key == PanelID.None ? same : same.Skip(1))
                yield return ContentCheck.FaultOf(panel.Object, same.Key == PanelID.None
                    ? "This panel is in a list, and needs a panelId by which it is shown."
                    : $"Another panel has the panelId {same.Key} already.");

        var templates = ContentCheck.FindTemplates().Where(template => template.GetComponent<UIPanel>() != null).ToList();
        foreach (var template in templates.Except(listed.Select(panel => panel.Object)).Except(ContentCheck.FindBases()))
            yield return ContentCheck.FaultOf(template,
                "The game can't show this panel: add it to the panels.json of its folder, and that to screens/panels.json.");

        var known = templates.Select(template => $"{template.GetComponent<UIPanel>()!.PanelId}").ToHashSet();
        foreach (var fault in ContentCheck.CheckTexts<PanelID>((id, text) => id == PanelID.None || known.Contains(text)
            ? null
            : $"No panel has the panelId {text}.{NearestName.Suggest(text, known)}")) yield return fault;
    }
}
