using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>All music of a file, by name.</summary>
sealed class MusicBook
{
    readonly NamePatterns<MusicPiece> byName = new();
    readonly List<MusicPiece> pieces = [];

    /// <param name="effects">Lends its voices, so that music and board are made of the same materials.</param>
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
            catch (ContentException fault) { EngineLog.Error(fault.Message); }
        }
        file.End();
    }

    public IReadOnlyList<MusicPiece> Pieces => pieces;

    /// <summary>Several names may give the same piece.</summary>
    public MusicPiece? Find(string name) => byName.Find(name);

    static int[] ReadChord(RecipeNode node, JProperty chord)
    {
        var tones = node.Text(chord.Name)!.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(tone =>
            Pitch.TryParseClass(tone, out int inOctave) ? (inOctave + 12) % 12 : throw node.Fault($"\"{tone}\" is no tone; write F, Bb or C#", chord)).ToArray();
        return tones.Length >= 3 ? tones : throw node.Fault("A chord has at least three tones", chord);
    }

    /// <summary>Fills in what a piece takes over from the one that it is like: each field, and each field of a track, that it doesn't name.</summary>
    static JObject Resolve(RecipeNode recipes, JProperty property, int depth = 0)
    {
        if (property.Value is not JObject own) throw recipes.Fault("A piece has to be an object in braces", property);
        if (own["like"] is not { } like) return own;
        var model = recipes.Json.Properties().FirstOrDefault(p => p.Name.Split(' ').Contains((string?)like));
        if (model is null || depth > 8)
            throw recipes.Fault($"There is no piece {like} to be like.{NearestName.Suggest($"{like}", recipes.Json.Properties().SelectMany(p => p.Name.Split(' ')))}", like);
        var whole = (JObject)Resolve(recipes, model, depth + 1).DeepClone();
        foreach (var field in own.Properties())
        {
            if (field.Name != "tracks" || field.Value is not JObject tracks || whole["tracks"] is not JObject known) { whole[field.Name] = field.Value.DeepClone(); continue; }
            foreach (var track in tracks.Properties())
            {
                if (known[track.Name] is not JObject inherited || track.Value is not JObject changed) { known[track.Name] = track.Value.DeepClone(); continue; }
                foreach (var detail in changed.Properties()) inherited[detail.Name] = detail.Value.DeepClone();
            }
        }
        return whole;
    }
}
