namespace Engine;

/// <summary>A piece of music that repeats without end.</summary>
sealed class MusicPiece
{
    public readonly float BeatsPerMinute, Swing, Loudness;
    public readonly int BeatsInBar;
    public readonly MusicPhrase[] Form;
    public readonly MusicTrack[] Tracks;
    public readonly string Recipe;

    public MusicPiece(string names, RecipeNode node, float usualLoudness, Dictionary<string, int[]> chords, Dictionary<string, SoundVoice> voices)
    {
        Name = names.Split(' ')[0];
        BeatsPerMinute = node.Number("bpm") ?? throw node.Fault("A piece needs its bpm");
        BeatsInBar = (int)(node.Number("beats") ?? 4);
        if (!(BeatsPerMinute > 0) || BeatsInBar < 1) throw node.Fault("bpm and beats have to be above 0");
        Swing = node.Number("swing") ?? 0;
        Loudness = usualLoudness + (node.Number("db") ?? 0);
        _ = node.Text("like");
        var phrases = ReadPhrases(node.Node("chords") ?? throw node.Fault("A piece needs chords"), chords);
        Form = [.. (node.Text("form") ?? throw node.Fault("A piece needs its form, the order of its phrases")).Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(name => phrases.Find(name) ?? throw node.Fault($"The phrase {name} has no chords"))];
        Tracks = [.. (node.Node("tracks") ?? throw node.Fault("A piece needs tracks")).Entries().Select(track => new MusicTrack(track.Node, voices))];
        node.End();
        Recipe = $"{Loudness} {node.Json}{string.Concat(Tracks.Select(t => t.Voice.Recipe))}";
    }

    /// <summary>The first of its names.</summary>
    public string Name { get; }

    public float BeatSeconds => 60 / BeatsPerMinute;

    static NamePatterns<MusicPhrase> ReadPhrases(RecipeNode node, Dictionary<string, int[]> chords)
    {
        var phrases = new NamePatterns<MusicPhrase>();
        foreach (var property in node.Json.Properties())
        {
            var bars = node.Text(property.Name)!.Split('|').Select(bar => bar.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name =>
                chords.GetValueOrDefault(name) ?? throw node.Fault($"There is no chord {name}.{NearestName.Suggest(name, chords.Keys)}", property)).ToArray()).ToArray();
            if (bars.Any(b => b.Length == 0)) throw node.Fault("A bar has no chord", property);
            // Phrases that share their chords still have names of their own, as tracks may tell them apart.
            foreach (string name in property.Name.Split(' ', StringSplitOptions.RemoveEmptyEntries)) phrases.Add(name, new(name, bars));
        }
        return phrases;
    }
}
