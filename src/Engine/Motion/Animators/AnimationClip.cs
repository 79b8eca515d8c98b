namespace Engine;

/// <summary>Changes of fields over time, and events at times.</summary>
public sealed class AnimationClip
{
    internal AnimationClip(string name, float length, bool loops, ClipTrack[] tracks, ClipEvent[] events)
    {
        Name = name;
        Length = length;
        Loops = loops;
        Tracks = tracks;
        Events = events;
    }

    public string Name { get; }

    /// <summary>Seconds at normal speed.</summary>
    public float Length { get; }

    public bool Loops { get; }

    internal ClipTrack[] Tracks { get; }

    /// <summary>In the order of their times.</summary>
    internal ClipEvent[] Events { get; }
}
