using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>All effects, by name.</summary>
sealed class SoundBook
{
    readonly NamePatterns<SoundCue> byName = new();
    readonly List<SoundCue> cues = [];

    /// <param name="files">Each may use the voices of all the others.</param>
    public SoundBook(params IReadOnlyList<RecipeNode> files)
    {
        foreach (var voices in files.Select(file => file.Node("voices")).OfType<RecipeNode>())
            foreach (var (name, voice) in SoundVoice.ReadAll(voices))
                if (!Voices.TryAdd(name, voice)) throw voices.Fault($"Another file already has a voice {name}", voices.Json[name]);
        foreach (var file in files)
        {
            foreach (var (name, group) in file.Node("groups")?.Entries() ?? []) ReadGroup(name, group);
            file.End();
        }
    }

    public Dictionary<string, SoundVoice> Voices { get; } = [];

    /// <summary>In the order in which they are rendered: the board's come first.</summary>
    public IReadOnlyList<SoundCue> Cues => cues;

    /// <summary>Why some effects were skipped.</summary>
    public List<ContentException> Faults { get; } = [];

    public SoundCue? Find(string name) => byName.Find(name);

    void ReadGroup(string name, RecipeNode group)
    {
        var shared = new SoundGroup(name, (int)(group.Number("max") ?? 4));
        foreach (var (names, sound) in (group.Node("sounds") ?? throw group.Fault("A group needs sounds")).Entries())
        {
            try
            {
                var cue = new SoundCue(names, sound, group, shared, Voices);
                cues.Add(cue);
                byName.Add(names, cue);
            }
            // A faulty effect doesn't silence the others.
            catch (ContentException fault) { Faults.Add(fault); }
        }
        _ = (group.Numbers("vary", 2), group.Numbers("duck", 2), group.Number("gap"), group.Number("room"), group.Number("loudness"));
        group.End();
    }
}

/// <summary>What the effects of a group share, and how many of them can play at once.</summary>
sealed record SoundGroup(string Name, int Max);

/// <summary>An effect that is played by name.</summary>
sealed class SoundCue
{
    public readonly string Name;
    public readonly SoundGroup Group;
    public readonly SoundPart[] Parts;

    /// <summary>The loudness to which it is normalised, in LUFS.</summary>
    public readonly float Loudness;

    /// <summary>How many seconds must pass before it can be played again.</summary>
    public readonly float Gap;

    /// <summary>How much pitch and level may vary each time.</summary>
    public readonly float VaryCents, VaryDecibels;

    /// <summary>By how many decibels and for how long it lowers the music.</summary>
    public readonly float DuckDecibels, DuckSeconds;

    /// <summary>Identifies the recipe, including those of its voices, for caching the rendered sound.</summary>
    public readonly string Recipe;

    public SoundCue(string name, RecipeNode node, RecipeNode group, SoundGroup shared, Dictionary<string, SoundVoice> voices)
    {
        Name = name;
        Group = node.Number("max") is { } max ? new(name, (int)max) : shared;
        Loudness = (node.Number("loudness") ?? group.Number("loudness") ?? throw group.Fault("A group needs a loudness"))
            + (node.Number("db") ?? 0);
        Gap = node.Number("gap") ?? group.Number("gap") ?? 0;
        var vary = node.Numbers("vary", 2) ?? group.Numbers("vary", 2) ?? [0, 0];
        (VaryCents, VaryDecibels) = (vary[0], vary.Length > 1 ? vary[1] : 0);
        var duck = node.Numbers("duck", 2) ?? group.Numbers("duck", 2) ?? [0, 0];
        (DuckDecibels, DuckSeconds) = (duck[0], duck.Length > 1 ? duck[1] : 0);
        float room = node.Number("room") ?? group.Number("room") ?? 0;
        Parts = [.. node.Row("parts").Select(part => part is JObject one
            ? new SoundPart(new(one, node.File), voices, room) : throw node.Fault("A part must be an object in braces", part))];
        if (Parts.Length == 0) throw node.Fault("A sound needs a part");
        node.End();
        Recipe = $"{Loudness} {room} {node.Json}{string.Concat(Parts.Select(p => p.Voice.Recipe))}";
        TakeCount = Parts.Select(p => p.Takes.Length).Aggregate(CommonMultiple);
    }

    /// <summary>The number of plays after which all parts are back at their first take.</summary>
    public int TakeCount { get; }

    /// <summary>Seconds until its last note ends, not counting how long it rings out.</summary>
    public float PlayedSeconds => Parts.Max(p => p.Start + p.Takes.Max(t => t.Length) * p.Step);

    static int CommonMultiple(int a, int b)
    {
        int x = a, y = b;
        while (y != 0) (x, y) = (y, x % y);
        return a / x * b;
    }
}

/// <summary>One voice of an effect, with what it plays.</summary>
sealed class SoundPart
{
    /// <summary>In seconds. Anything longer is music.</summary>
    const int Longest = 30;

    /// <summary>Echoes end when they are this many decibels quieter: nobody hears them any more.</summary>
    public const float FaintestEcho = 40;

    public readonly SoundVoice Voice;
    public readonly NoteLine[] Takes;
    public readonly float Step, Start, Decibels, Pan, Room;
    public readonly float EchoSteps, EchoDecibels;

    public SoundPart(RecipeNode node, Dictionary<string, SoundVoice> voices, float usualRoom)
    {
        Voice = SoundVoice.Find(voices, node);
        Takes = NoteLine.ReadTakes(node.Text("notes") ?? "x", node);
        Step = node.Number("step") ?? 0.1f;
        Start = node.Number("at") ?? 0;
        Decibels = node.Number("db") ?? 0;
        Pan = node.Number("pan") ?? 0;
        Room = node.Number("room") ?? usualRoom;
        var echo = node.Numbers("echo", 2);
        if (echo is { Length: 1 } or [_, < 1]) throw node.Fault("echo is [steps, dB], and each repeat must be quieter");
        if (echo != null) (EchoSteps, EchoDecibels) = (echo[0], echo[1]);
        float steps = Takes.Max(take => take.Length) + (echo is null ? 0 : FaintestEcho / EchoDecibels * EchoSteps);
        if (!(Start + steps * Step <= Longest)) throw node.Fault($"A sound can't last longer than {Longest} seconds");
        node.End();
    }
}
