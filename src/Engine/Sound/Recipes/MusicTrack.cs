namespace Engine;

/// <summary>One instrument of a piece, with what it plays in each phrase.</summary>
sealed class MusicTrack
{
    public readonly SoundVoice Voice;

    /// <summary>In beats.</summary>
    public readonly float Step;

    public readonly float Decibels, Pan, Room;

    /// <summary>The lowest pitch for tones of the chord.</summary>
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
        if (!Pitch.TryParse(from, out From)) throw node.Fault($"\"{from}\" is no note to count from; write C3");
        if (node.Has("play") && node.Json["play"] is Newtonsoft.Json.Linq.JObject)
        {
            var play = node.Node("play")!;
            foreach (var property in play.Json.Properties()) phrases.Add(property.Name, NoteLine.ReadPhrase(play.Text(property.Name)!, play));
        }
        else phrases.Add("*", NoteLine.ReadPhrase(node.Text("play") ?? throw node.Fault("A track needs notes to play"), node));
        node.End();
    }

    /// <summary>Null where it rests.</summary>
    public NoteLine? PhraseOf(string phrase) => phrases.Find(phrase);
}
