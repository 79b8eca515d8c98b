using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>All music in a file, by name.</summary>
sealed class MusicBook
{
    readonly NamePatterns<MusicPiece> byName = new();
    readonly List<MusicPiece> pieces = [];

    /// <param name="effects">Provides its voices, so that music and board are made of the same materials.</param>
    public MusicBook(RecipeNode file, SoundBook effects)
    {
        var own = file.Node("voices") ?? throw file.Fault("There are no voices");
        var voices = new Dictionary<string, SoundVoice>(effects.Voices);
        foreach (var (name, voice) in SoundVoice.ReadAll(own)) voices[name] = voice;
        float loudness = file.Number("loudness") ?? -24;
        var chordNode = file.Node("chords") ?? throw file.Fault("There are no chords");
        var chords = chordNode.Json.Properties().ToDictionary(p => p.Name, p => ReadChord(chordNode, p));
        var recipes = file.Node("pieces") ?? throw file.Fault("There are no pieces");
        foreach (var property in recipes.Json.Properties())
        {
            try
            {
                var piece = new MusicPiece(property.Name, new(Resolve(recipes, property), recipes.File), loudness, chords, voices);
                pieces.Add(piece);
                byName.Add(property.Name, piece);
            }
            catch (ContentException fault) { Faults.Add(fault); }
        }
        file.End();
    }

    public IReadOnlyList<MusicPiece> Pieces => pieces;

    /// <summary>Why some pieces were skipped.</summary>
    public List<ContentException> Faults { get; } = [];

    /// <summary>Several names may refer to the same piece.</summary>
    public MusicPiece? Find(string name) => byName.Find(name);

    static int[] ReadChord(RecipeNode node, JProperty chord)
    {
        var tones = node.Text(chord.Name)!.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(tone =>
            Pitch.TryParseClass(tone, out int inOctave)
                ? (inOctave + 12) % 12
                : throw node.Fault($"\"{tone}\" isn't a tone; write F, Bb or C#", chord)).ToArray();
        return tones.Length >= 3 ? tones : throw node.Fault("A chord has at least three tones", chord);
    }

    /// <summary>
    /// Fills in what a piece inherits from the one that it is like: each field, including those of its tracks, that it doesn't set itself.
    /// </summary>
    static JObject Resolve(RecipeNode recipes, JProperty property, int depth = 0)
    {
        if (property.Value is not JObject own) throw recipes.Fault("A piece must be an object in braces", property);
        if (own["like"] is not { } like) return own;
        var model = recipes.Json.Properties().FirstOrDefault(p => p.Name.Split(' ').Contains((string?)like));
        if (model is null || depth > 8)
            throw recipes.Fault($"There is no piece {like} for \"like\"."
                + NearestName.Suggest($"{like}", recipes.Json.Properties().SelectMany(p => p.Name.Split(' '))), like);
        var whole = (JObject)Resolve(recipes, model, depth + 1).DeepClone();
        foreach (var field in own.Properties())
        {
            if (field.Name != "tracks" || field.Value is not JObject tracks
                || whole["tracks"] is not JObject known) { whole[field.Name] = field.Value.DeepClone(); continue; }
            foreach (var track in tracks.Properties())
            {
                if (known[track.Name] is not JObject inherited
                    || track.Value is not JObject changed) { known[track.Name] = track.Value.DeepClone(); continue; }
                foreach (var detail in changed.Properties()) inherited[detail.Name] = detail.Value.DeepClone();
            }
        }
        return whole;
    }
}

/// <summary>A piece of music that loops endlessly.</summary>
sealed class MusicPiece
{
    const int MostMinutes = 10;

    public readonly float BeatsPerMinute, Swing, Loudness;
    public readonly int BeatsInBar;
    public readonly MusicPhrase[] Form;
    public readonly MusicTrack[] Tracks;
    public readonly string Recipe;

    public MusicPiece(string names, RecipeNode node, float usualLoudness, Dictionary<string, int[]> chords,
        Dictionary<string, SoundVoice> voices)
    {
        Name = names.Split(' ')[0];
        BeatsPerMinute = node.Number("bpm") ?? throw node.Fault("A piece needs its bpm");
        BeatsInBar = (int)(node.Number("beats") ?? 4);
        Swing = node.Number("swing") ?? 0;
        Loudness = usualLoudness + (node.Number("db") ?? 0);
        _ = node.Text("like");
        var phrases = ReadPhrases(node.Node("chords") ?? throw node.Fault("A piece needs chords"), chords);
        string form = node.Text("form") ?? throw node.Fault("A piece needs its form, the order of its phrases");
        Form = [.. form.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(name => phrases.Find(name) ?? throw node.Fault($"The phrase {name} has no chords"))];
        if (Form.Sum(phrase => phrase.Bars.Length) * BeatsInBar / BeatsPerMinute > MostMinutes)
            throw node.Fault($"A piece can't last longer than {MostMinutes} minutes");
        var tracks = node.Node("tracks") ?? throw node.Fault("A piece needs tracks");
        Tracks = [.. tracks.Entries().Select(track => new MusicTrack(track.Node, voices))];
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
            string[] barTexts = node.Text(property.Name)!.Split('|');
            var bars = barTexts.Select(bar => bar.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name =>
                chords.GetValueOrDefault(name)
                    ?? throw node.Fault($"There is no chord {name}.{NearestName.Suggest(name, chords.Keys)}",
                        property)).ToArray()).ToArray();
            if (bars.Any(b => b.Length == 0)) throw node.Fault("A bar has no chord", property);
            // Phrases with the same chords keep their own names, as tracks may play them differently.
            foreach (string name in property.Name.Split(' ', StringSplitOptions.RemoveEmptyEntries)) phrases.Add(name, new(name, bars));
        }
        return phrases;
    }
}

/// <summary>One instrument of a piece, with what it plays in each phrase.</summary>
sealed class MusicTrack
{
    public readonly SoundVoice Voice;

    /// <summary>In beats.</summary>
    public readonly float Step;

    public readonly float Decibels, Pan, Room;

    /// <summary>The lowest pitch for chord tones.</summary>
    public readonly int From;

    readonly NamePatterns<NoteLine> phrases = new();

    public MusicTrack(RecipeNode node, Dictionary<string, SoundVoice> voices)
    {
        Voice = SoundVoice.Find(voices, node);
        Step = node.Number("step") ?? 0.5f;
        Decibels = node.Number("db") ?? 0;
        Pan = node.Number("pan") ?? 0;
        Room = node.Number("room") ?? 0.15f;
        string from = node.Text("from") ?? "C3";
        if (!Pitch.TryParse(from, out From)) throw node.Fault($"\"{from}\" isn't a note to count from; write C3");
        if (node.Has("play") && node.Json["play"] is Newtonsoft.Json.Linq.JObject)
        {
            var play = node.Node("play")!;
            foreach (var property in play.Json.Properties())
                phrases.Add(property.Name, NoteLine.ReadPhrase(play.Text(property.Name)!, play));
        }
        else phrases.Add("*", NoteLine.ReadPhrase(node.Text("play") ?? throw node.Fault("A track needs notes to play"), node));
        node.End();
    }

    /// <summary>Null where it rests.</summary>
    public NoteLine? PhraseOf(string phrase) => phrases.Find(phrase);
}

/// <summary>
/// A section of a piece: for each bar, the chords that divide it evenly. A chord is a list of notes within the octave, root first.
/// </summary>
sealed record MusicPhrase(string Name, int[][][] Bars)
{
    /// <summary>The chord at a beat of the phrase.</summary>
    public int[] ChordAt(float beat, int beatsInBar)
    {
        int bar = Math.Clamp((int)(beat / beatsInBar), 0, Bars.Length - 1);
        var chords = Bars[bar];
        return chords[Math.Clamp((int)((beat - bar * beatsInBar) / beatsInBar * chords.Length + 1e-4f), 0, chords.Length - 1)];
    }
}
