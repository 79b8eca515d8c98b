using Larkspur.Widgets;

namespace Veyra.Tutorial;

/// <summary>Finds lessons that point at nothing, and levels whose lesson is missing.</summary>
sealed class LessonCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        var templates = ContentCheck.FindTemplates().ToList();
        var tags = templates.SelectMany(template => template.GetComponentsInChildren<GUIDTag>(includeInactive: true))
            .Select(tag => tag.GUID).ToHashSet();
        var sections = ContentCheck.FindAll<FTUESections>().SelectMany(file => file.sections).ToList();

        foreach (var step in sections.SelectMany(section => section.Steps))
            foreach (string target in step.Targets.Where(target => !tags.Contains(target)))
                yield return ContentCheck.FaultOf(step, $"No screen has a GUIDTag \"{target}\".{NearestName.Suggest(target, tags)}");

        var byId = sections.Where(section => !section.IsABVariant).GroupBy(section => section.SectionId);
        foreach (var second in byId.SelectMany(same => same.Skip(1)))
            yield return ContentCheck.FaultOf(second, $"There is a lesson {second.SectionId} already. Remove one, or give it abVariants.");

        var services = templates.SelectMany(template => template.GetComponents<FTUEService>());
        foreach (var row in services.SelectMany(service => service.AllLevelRows))
            if (!sections.Exists(section => section.SectionId == row.FTUE))
                yield return ContentCheck.FaultOf(row, $"Level {row.Level} has the lesson {row.FTUE}, which isn't in the folder lessons.");
    }
}
