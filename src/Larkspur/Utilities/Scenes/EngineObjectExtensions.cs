using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using Engine;

namespace Larkspur.Utilities;

/// <summary>References to scene objects, and the parts of copies.</summary>
public static class EngineObjectExtensions
{
    // Lists instantiate a record for each row: the fields are looked up once.
    static readonly ConcurrentDictionary<Type, FieldInfo[]> structureFields = new();

    /// <summary>A real null when the object is missing or destroyed.</summary>
    public static T? SafeRef<T>(this T? _object) where T : EngineObject => _object.OrNull();

    /// <summary>Copies the structure's template and gives a structure whose fields name the copy's parts.</summary>
    /// <param name="_useFirstComponent">False tells several components of one class on one object apart by their order.</param>
    public static T InstantiateStructure<T>(this T _structure, Transform? _parent, bool _useFirstComponent = true) where T : InstantiatableStructure, new()
    {
        var template = _structure.InstantiatableTemplate;
        var copy = template.Instantiate(_parent?.Object);
        object result = new T();            // boxed, so that fields of value types are kept as well
        foreach (var field in structureFields.GetOrAdd(typeof(T), type => type.GetFields(BindingFlags.Instance | BindingFlags.Public)))
        {
            object? Counterpart(object? value) => value switch
            {
                Component part => (object?)GetSameComponentForDuplicate(copy, part, template, _useFirstComponent) ?? throw Missing(),
                SceneObject part => GetSameSceneObjectForDuplicate(copy, part, template) ?? throw Missing(),
                _ => value,
            };
            Exception Missing() => new($"InstantiateStructure could not find component on child object: {typeof(T).FullName}.{field.Name}");

            object? value = field.GetValue(_structure);
            if (value is null) continue;
            field.SetValue(result, value is IList list ? CopyOf(list, field.FieldType, Counterpart) : Counterpart(value));
        }
        return (T)result;
    }

    static IList? CopyOf(IList list, Type declared, Func<object?, object?> counterpart)
    {
        IList copy;
        if (list.GetType() is { IsGenericType: true } type && type.GetGenericTypeDefinition() == typeof(List<>)) copy = (IList)Activator.CreateInstance(type)!;
        else if (declared.IsArray) copy = Array.CreateInstance(declared.GetElementType()!, list.Count);
        else return null;
        for (int i = 0; i < list.Count; i++)
        {
            if (copy.IsFixedSize) copy[i] = counterpart(list[i]);
            else copy.Add(counterpart(list[i]));
        }
        return copy;
    }

    public static T? GetSameComponentForDuplicate<T>(SceneObject _copyRoot, T _component, SceneObject _sourceRoot, bool singleComponent = true) where T : Component
    {
        var owner = GetSameSceneObjectForDuplicate(_copyRoot, _component.Object, _sourceRoot);
        if (owner is null) return null;
        int place = singleComponent ? 0 : Alike(_component.Object).IndexOf(_component);
        return Alike(owner).ElementAtOrDefault(place) as T;

        List<Component> Alike(SceneObject on) => [.. on.Components.Where(candidate => candidate.GetType() == _component.GetType())];
    }

    /// <summary>Finds the way down from the root by the places among siblings; null when the part is not below the root.</summary>
    public static SceneObject? GetSameSceneObjectForDuplicate(SceneObject _copyRoot, SceneObject _part, SceneObject _sourceRoot)
    {
        var way = new Stack<int>();
        for (var at = _part.Transform; !ReferenceEquals(at, _sourceRoot.Transform); at = at.Parent)
        {
            if (at.Parent is null) return null;
            way.Push(at.SiblingIndex);
        }
        var result = _copyRoot.Transform;
        while (way.TryPop(out int place)) result = result.GetChild(place);
        return result.Object;
    }
}
