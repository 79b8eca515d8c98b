namespace Engine;

/// <summary>An effect that is played by name.</summary>
sealed class SoundCue
{
    public readonly string Name;
    public readonly SoundGroup Group;
    public readonly SoundPart[] Parts;

    /// <summary>The loudness that it is brought to, in LUFS.</summary>
    public readonly float Loudness;

    /// <summary>Seconds within which it isn't played again.</summary>
    public readonly float Gap;

    /// <summary>How far pitch and level may differ at each play.</summary>
    public readonly float VaryCents, VaryDecibels;

    /// <summary>By how many decibels and for how long the music gives way.</summary>
    public readonly float DuckDecibels, DuckSeconds;

    /// <summary>Identifies the recipe, with those of its voices, for keeping what was made from it.</summary>
    public readonly string Recipe;

    public SoundCue(string name, RecipeNode node, RecipeNode group, SoundGroup shared, Dictionary<string, SoundVoice> voices)
    {
        Name = name;
        Group = node.Number("max") is { } max ? new(name, (int)max) : shared;
        Loudness = (node.Number("loudness") ?? group.Number("loudness") ?? throw group.Fault("A group needs a loudness")) + (node.Number("db") ?? 0);
        Gap = node.Number("gap") ?? group.Number("gap") ?? 0;
        var vary = node.Numbers("vary", 2) ?? group.Numbers("vary", 2) ?? [0, 0];
        (VaryCents, VaryDecibels) = (vary[0], vary.Length > 1 ? vary[1] : 0);
        var duck = node.Numbers("duck", 2) ?? group.Numbers("duck", 2) ?? [0, 0];
        (DuckDecibels, DuckSeconds) = (duck[0], duck.Length > 1 ? duck[1] : 0);
        float room = node.Number("room") ?? group.Number("room") ?? 0;
        Parts = [.. node.Row("parts").Select(part => part is Newtonsoft.Json.Linq.JObject one
            ? new SoundPart(new(one, node.File), voices, room) : throw node.Fault("A part has to be an object in braces", part))];
        if (Parts.Length == 0) throw node.Fault("A sound needs a part");
        node.End();
        Recipe = $"{Loudness} {room} {node.Json}{string.Concat(Parts.Select(p => p.Voice.Recipe))}";
        TakeCount = Parts.Select(p => p.Takes.Length).Aggregate(CommonMultiple);
    }

    /// <summary>After so many plays all parts are back at their first take.</summary>
    public int TakeCount { get; }

    /// <summary>Seconds until its last note ends; its ringing isn't counted.</summary>
    public float PlayedSeconds => Parts.Max(p => p.Start + p.Takes.Max(t => t.Length) * p.Step);

    static int CommonMultiple(int a, int b)
    {
        int x = a, y = b;
        while (y != 0) (x, y) = (y, x % y);
        return a / x * b;
    }
}
