namespace Engine;

/// <summary>A clip's track as one animator plays it.</summary>
abstract class BoundTrack
{
    /// <summary>Remembers where the field is, to glide from there.</summary>
    public abstract void BeginBlend();

    /// <summary>Sets the field to its value at a time.</summary>
    /// <param name="weight">Below 1, how far the field has glided from where <see cref="BeginBlend"/> found it.</param>
    public abstract void Apply(float time, float weight);

    /// <summary>Puts back the value that the field had before any animation.</summary>
    public abstract void Restore();
}
