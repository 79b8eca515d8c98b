namespace Engine;

/// <summary>A material or instrument: layers that sound together.</summary>
sealed class SoundVoice(string name, SoundLayer[] layers, string recipe)
{
    public string Name => name;

    public SoundLayer[] Layers => layers;

    /// <summary>As it was written.</summary>
    public string Recipe => recipe;

    /// <summary>Whether two notes of it are never quite the same.</summary>
    public bool HasNoise { get; } = layers.Any(l => l.Wave is SoundWave.Noise or SoundWave.Crackle);

    /// <summary>Makes a C5 of 0.3 s equally loud in all voices. 0 until it has been measured.</summary>
    public float Level;

    public static Dictionary<string, SoundVoice> ReadAll(RecipeNode voices)
    {
        var read = new Dictionary<string, SoundVoice>();
        foreach (var property in voices.Json.Properties())
        {
            var layers = voices.Row(property.Name).Select(layer => layer is Newtonsoft.Json.Linq.JObject one
                ? new SoundLayer(new(one, voices.File)) : throw voices.Fault("A layer has to be an object in braces", layer));
            read[property.Name] = new(property.Name, [.. layers], property.Value.ToString());
        }
        return read;
    }

    public static SoundVoice Find(Dictionary<string, SoundVoice> voices, RecipeNode node)
    {
        string name = node.Text("voice") ?? throw node.Fault("A part needs a voice");
        return voices.GetValueOrDefault(name) ?? throw node.Fault($"There is no voice {name}.{NearestName.Suggest(name, voices.Keys)}");
    }
}
