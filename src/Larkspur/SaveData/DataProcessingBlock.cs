using Engine;

namespace Larkspur.SaveData;

/// <summary>The chain through which a profile's file is written; the first entry is nearest the file.</summary>
public sealed class DataProcessingBlock : SettingsAsset
{
    [Authored] DataProcessorBase[] processors = [];

    [NotAuthored] public DataProcessorBase[] Processors
    {
        get => processors;
        set => AssignProcessors(value);
    }

    /// <summary>Missing entries are dropped; the others keep their order.</summary>
    public void AssignProcessors(IEnumerable<DataProcessorBase?>? _processors) => processors = [.. (_processors ?? []).Where(processor => processor != null)!];

    protected override void OnLoaded() => AssignProcessors(processors);
}
