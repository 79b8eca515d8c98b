using Larkspur.Events;
using Larkspur.Logging;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Tutorial;

/// <summary>A file of lessons.</summary>
public sealed class FTUESections : SettingsAsset
{
    public List<FTUESection> sections = [];
}

/// <summary>One lesson: steps that run one after another.</summary>
public sealed class FTUESection
{
    [Authored] FTUESectionId sectionId;

    /// <summary>If there are any, it replaces the section with the same id while one of them is active.</summary>
    [Authored] string[] abVariants = [];

    [Authored] bool requiresImmediateSave;
    [Authored] List<FTUEStep> steps = [];

    /// <summary>Tells runs apart, as one that was abandoned may not end until the next has begun.</summary>
    int runs;

    public FTUESectionId SectionId => sectionId;
    public IReadOnlyList<FTUEStep> Steps => steps;
    public bool IsABVariant => abVariants.Length > 0;
    public bool GrantsServerItems => steps.Exists(step => step.GrantsServerItems);
    public bool RequiresImmediateSave => requiresImmediateSave || GrantsServerItems;

    [NotAuthored] public FTUEStep? ActiveStep { get; private set; }

    public bool ShouldUseABVariant(IEnumerable<string> abTags) => IsABVariant
        ? abTags.Any(abVariants.Contains)
        : throw new InvalidOperationException("This FTUE section is not an AB variant section");

    public async Task RunSection(string ftueSectionId, int ftueSectionIndex, CancellationToken cancellationToken)
    {
        int run = ++runs;
        try
        {
            for (int index = 0; index < steps.Count && !cancellationToken.IsCancellationRequested; index++)
            {
                var step = steps[index];
                string task = "FTUE Run Step: " + (step.Description.Length > 0 ? step.Description : step.GetType().Name);
                Log.TaskStart(Log.Severity.Trace, nameof(FTUEService), task);
                var started = new StartedFTUEStepEvent
                {
                    FTUESectionId = ftueSectionId, FTUESectionIndex = ftueSectionIndex, FTUEStepIndex = index,
                };
                if (index > 0) EventManager.Fire(this, started);    // the section's own start event covers the first
                ActiveStep = step;
                await step.RunStep(cancellationToken);
                Log.TaskComplete(Log.Severity.Trace, nameof(FTUEService), task);
            }
        }
        finally
        {
            if (run == runs) ActiveStep = null;
        }
    }
}
