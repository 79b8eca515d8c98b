namespace Engine;

/// <summary>All effects of a file, by name.</summary>
sealed class SoundBook
{
    readonly NamePatterns<SoundCue> byName = new();
    readonly List<SoundCue> cues = [];

    public SoundBook(RecipeNode file)
    {
        Voices = SoundVoice.ReadAll(file.Node("voices") ?? throw file.Fault("There are no voices"));
        foreach (var (groupName, group) in (file.Node("groups") ?? throw file.Fault("There are no groups")).Entries())
        {
            var shared = new SoundGroup(groupName, (int)(group.Number("max") ?? 4));
            foreach (var (names, sound) in (group.Node("sounds") ?? throw group.Fault("A group needs sounds")).Entries())
            {
                try
                {
                    var cue = new SoundCue(names, sound, group, shared, Voices);
                    cues.Add(cue);
                    byName.Add(names, cue);
                }
                // One faulty sound keeps no other from being heard.
                catch (ContentException fault) { EngineLog.Error(fault.Message); }
            }
            _ = (group.Numbers("vary", 2), group.Numbers("duck", 2), group.Number("gap"), group.Number("room"), group.Number("loudness"));
            group.End();
        }
        file.End();
    }

    public Dictionary<string, SoundVoice> Voices { get; }

    /// <summary>In the order in which they are made ready: the board's come first.</summary>
    public IReadOnlyList<SoundCue> Cues => cues;

    public SoundCue? Find(string name) => byName.Find(name);
}
