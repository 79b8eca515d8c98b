using System.Reflection;

namespace Engine;

/// <summary>The field that a clip changes: on the animator's object or one below it.</summary>
/// <param name="Path">Names from the animator's object down, as "Panel/Title"; empty for the object itself.</param>
/// <param name="Owner">The class that has the field: a component, <see cref="Transform"/>, <see cref="RectTransform"/> or <see cref="SceneObject"/>.</param>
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
        if (typeof(Transform).IsAssignableFrom(Owner)) throw Fault($"\"{target.Name}\" is no rectangle of the interface.");
        return target.GetComponent(Owner)
            ?? throw Fault($"\"{target.Name}\" has no {Owner.Name}.{NearestName.Suggest(Owner.Name, target.Components.Select(c => c.GetType().Name))}");
    }

    ContentException Fault(string fault) => new(fault, File, Line);

    static IEnumerable<string> PathsBelow(Transform at, string path) =>
        at.Children.SelectMany(c => PathsBelow(c, $"{path}{c.Object.Name}/").Prepend(path + c.Object.Name));
}
