using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>A material or instrument: layers that sound together.</summary>
sealed class SoundVoice(string name, SoundLayer[] layers, string recipe)
{
    public string Name => name;

    public SoundLayer[] Layers => layers;

    /// <summary>As written in the file.</summary>
    public string Recipe => recipe;

    /// <summary>Whether no two of its notes are quite the same.</summary>
    public bool HasNoise { get; } = layers.Any(l => l.Wave is SoundWave.Noise or SoundWave.Crackle);

    /// <summary>The gain that makes a C5 of 0.3 s equally loud in all voices. 0 until it has been measured.</summary>
    public float Level;

    public static Dictionary<string, SoundVoice> ReadAll(RecipeNode voices)
    {
        var read = new Dictionary<string, SoundVoice>();
        foreach (var property in voices.Json.Properties())
        {
            var layers = voices.Row(property.Name).Select(layer => layer is JObject one
                ? new SoundLayer(new(one, voices.File)) : throw voices.Fault("A layer must be an object in braces", layer));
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

/// <summary>A layer of a voice. Times are in seconds; "decays over T" means that something falls to a thousandth in T.</summary>
sealed class SoundLayer
{
    public readonly SoundWave Wave;
    public readonly SoundMode[] Modes = [];
    public readonly float Ratio, FixedFrequency, Gain;

    /// <summary>The envelope: a linear attack, then the decay to the sustain level. A release of −1 lets the layer ring out.</summary>
    public readonly float Attack, Decay, Sustain, Release = -1;

    /// <summary>The pitch offset at the start, in semitones, and the time over which it decays.</summary>
    public readonly float Slide, SlideTime;

    public readonly float VibratoRate, VibratoCents;
    public readonly float FmRatio, FmDepth, FmTime;
    public readonly float DetuneCents;
    public readonly FilterRecipe[] Filters;

    public SoundLayer(RecipeNode node)
    {
        string? wave = node.Text("wave");
        if (node.Has("modes"))
        {
            if (wave != null) throw node.Fault("A layer needs either modes or a wave, not both");
            Wave = SoundWave.Modes;
            Modes = [.. node.Row("modes").Select(row => ReadMode(node, row))];
        }
        else if (wave != null && (!Enum.TryParse(wave, ignoreCase: true, out Wave) || Wave == SoundWave.Modes))
            throw node.Fault("There is no wave "
                + $"{wave}.{NearestName.Suggest(wave, Enum.GetNames<SoundWave>().SkipLast(1).Select(n => n.ToLowerInvariant()))}");
        Ratio = node.Number("ratio") ?? 1;
        FixedFrequency = node.Number("hz") ?? 0;
        Gain = Decibels.ToFactor(node.Number("db") ?? 0);
        var env = node.Numbers("env", 4) ?? throw node.Fault("A layer needs env: [attack, decay, sustain, release]");
        (Attack, Decay, Sustain, Release) = (env[0], At(env, 1), At(env, 2), At(env, 3, -1));
        if (Wave == SoundWave.String && Decay <= 0) throw node.Fault("A string needs a decay, the second number of env");
        var slide = node.Numbers("slide", 2) ?? [];
        (Slide, SlideTime) = (At(slide, 0), At(slide, 1));
        var vibrato = node.Numbers("vibrato", 2) ?? [];
        (VibratoRate, VibratoCents) = (At(vibrato, 0), At(vibrato, 1));
        var fm = node.Numbers("fm", 3) ?? [];
        (FmRatio, FmDepth, FmTime) = (At(fm, 0), At(fm, 1), At(fm, 2));
        DetuneCents = node.Number("detune") ?? 0;
        FilterKind[] kinds = [FilterKind.Low, FilterKind.High, FilterKind.Band];
        Filters = [.. kinds.Select(kind => ReadFilter(node, kind)).OfType<FilterRecipe>()];
        node.End();
    }

    public float FrequencyOf(float note) => FixedFrequency > 0 ? FixedFrequency : note * Ratio;

    static SoundMode ReadMode(RecipeNode node, JToken row)
    {
        if (row is not JArray { Count: 3 } numbers) throw node.Fault("A mode is [ratio, dB, seconds to fade]", row);
        float gain = Decibels.ToFactor(node.NumberOf(numbers[1], "db"));
        return new(node.NumberOf(numbers[0], "ratio"), gain, node.NumberOf(numbers[2], "env"));
    }

    static FilterRecipe? ReadFilter(RecipeNode node, FilterKind kind) =>
        node.Numbers(kind.ToString().ToLowerInvariant(), 4) is { } row ? new(kind, row[0], At(row, 1, 0.7f), At(row, 2), At(row, 3)) : null;

    static float At(float[] row, int index, float missing = 0) => index < row.Length ? row[index] : missing;
}

/// <summary>A vibration mode of a struck object.</summary>
/// <param name="Ratio">The ratio to the note's frequency.</param>
/// <param name="Gain">As a factor.</param>
/// <param name="Decay">How many seconds it takes to fall to a thousandth.</param>
readonly record struct SoundMode(float Ratio, float Gain, float Decay);

/// <summary>The waveform of a layer.</summary>
enum SoundWave
{
    Sine, Triangle, Saw, Square,

    /// <summary>White noise.</summary>
    Noise,

    /// <summary>Clicks at random times. The frequency is their number per second.</summary>
    Crackle,

    /// <summary>Partials of a plucked string, of which the high ones decay first.</summary>
    String,

    /// <summary>Sines that the recipe lists.</summary>
    Modes,
}

/// <summary>A two-pole filter. Its cutoff starts some octaves off, and the offset decays over a time.</summary>
/// <param name="Cutoff">In Hz; below 50 it multiplies the layer's frequency.</param>
sealed record FilterRecipe(FilterKind Kind, float Cutoff, float Resonance, float Octaves, float Time);

enum FilterKind { Low, High, Band }
