using System.Reflection;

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

/// <summary>The keys of one field.</summary>
abstract class ClipTrack(ClipTarget target)
{
    public ClipTarget Target { get; } = target;

    /// <summary>Ties the track to an animator's objects and remembers the field's present value.</summary>
    public abstract BoundTrack Bind(SceneObject at);
}

/// <summary>The value of a field at a time of a clip.</summary>
/// <param name="Ease">How the value gets here from the key before.</param>
readonly record struct ClipKey<T>(float Time, T Value, Ease Ease);

/// <summary>The field that a clip changes: on the animator's object or one below it.</summary>
/// <param name="Path">Names from the animator's object down, as "Panel/Title"; empty for the object itself.</param>
/// <param name="Owner">
/// The class that has the field: a component, <see cref="Transform"/>, <see cref="RectTransform"/> or <see cref="SceneObject"/>.
/// </param>
/// <param name="File">Where it is written, for messages, with <paramref name="Line"/>.</param>
sealed record ClipTarget(string Path, Type Owner, MemberInfo Field, string File, int Line)
{
    /// <summary>Finds the thing that has the field.</summary>
    /// <exception cref="ContentException">The object has no such child or component.</exception>
    public object Find(SceneObject at)
    {
        var target = Path.Length == 0 ? at : at.Transform.Find(Path)?.Object;
        if (target is null)
            throw Fault($"\"{at.Name}\" has no object at \"{Path}\" below it.{NearestName.Suggest(Path, PathsBelow(at.Transform, ""))}");
        if (Owner == typeof(SceneObject)) return target;
        if (Owner.IsAssignableFrom(target.Transform.GetType())) return target.Transform;
        if (typeof(Transform).IsAssignableFrom(Owner)) throw Fault($"\"{target.Name}\" isn't a rectangle on the screen.");
        return target.GetComponent(Owner)
            ?? throw Fault($"\"{target.Name}\" has no "
                + $"{Owner.Name}.{NearestName.Suggest(Owner.Name, target.Components.Select(c => c.GetType().Name))}");
    }

    ContentException Fault(string fault) => new(fault, File, Line);

    static IEnumerable<string> PathsBelow(Transform at, string path) =>
        at.Children.SelectMany(c => PathsBelow(c, $"{path}{c.Object.Name}/").Prepend(path + c.Object.Name));
}

/// <summary>A moment of a clip that calls a public operation.</summary>
/// <param name="File">Where it is written, for messages, with <paramref name="Line"/>.</param>
readonly record struct ClipEvent(float Time, string Call, string File, int Line)
{
    /// <summary>Finds the operation from an animator's object on.</summary>
    /// <exception cref="ContentException">There is none.</exception>
    public AuthoredCall Bind(SceneObject at)
    {
        try { return AuthoredCall.Parse(Call, at); }
        catch (ContentException error) { throw error.At(File, Line); }
    }
}
