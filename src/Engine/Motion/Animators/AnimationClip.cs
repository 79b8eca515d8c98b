using System.Reflection;

namespace Engine;

/// <summary>Animates fields over time, and raises events at set times.</summary>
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

    /// <summary>Sorted by time.</summary>
    internal ClipEvent[] Events { get; }
}

/// <summary>The keys of one field.</summary>
abstract class ClipTrack(ClipTarget target)
{
    public ClipTarget Target { get; } = target;

    /// <summary>Binds the track to an animator's objects and saves the field's current value.</summary>
    public abstract BoundTrack Bind(SceneObject at);
}

/// <summary>The value of a field at a point in a clip.</summary>
/// <param name="Ease">The easing from the previous key to this one.</param>
readonly record struct ClipKey<T>(float Time, T Value, Ease Ease);

/// <summary>The field that a clip changes: on the animator's object or one below it.</summary>
/// <param name="Path">The path from the animator's object, such as "Panel/Title"; empty for the object itself.</param>
/// <param name="Owner">
/// The class that has the field: a component, <see cref="Transform"/>, <see cref="RectTransform"/> or <see cref="SceneObject"/>.
/// </param>
/// <param name="File">Where it is written, with <paramref name="Line"/>, for messages.</param>
sealed record ClipTarget(string Path, Type Owner, MemberInfo Field, string File, int Line)
{
    /// <summary>Finds the object, transform or component that has the field.</summary>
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

/// <summary>A point in a clip at which a public method is called.</summary>
/// <param name="File">Where it is written, with <paramref name="Line"/>, for messages.</param>
readonly record struct ClipEvent(float Time, string Call, string File, int Line)
{
    /// <summary>Finds the method, starting from an animator's object.</summary>
    /// <exception cref="ContentException">There is none.</exception>
    public AuthoredCall Bind(SceneObject at)
    {
        try { return AuthoredCall.Parse(Call, at); }
        catch (ContentException error) { throw error.At(File, Line); }
    }
}
