using System.Collections;
using System.Collections.Concurrent;
using System.Numerics;
using System.Reflection;
using System.Runtime.CompilerServices;
using Engine;

namespace Larkspur.Utilities;

/// <summary>Chainable changes of single coordinates: <c>place.PositionExtra().SetX(1).SetZ(0)</c>.</summary>
public static class SceneObjectExtensions
{
    public enum vectorType { position = 0, localPosition = 1, anchoredPosition = 2 }

    public static V3Class PositionExtra(this Transform _transform) => new(_transform, vectorType.position);
    public static V3Class LocalPositionExtra(this Transform _transform) => new(_transform, vectorType.localPosition);
    public static V2Class AnchoredPositionExtra(this RectTransform _rect) => new(_rect, vectorType.anchoredPosition);

    public readonly struct V3Class(Transform engineObject, vectorType type)
    {
        Vector3 GetVector => type switch
        {
            vectorType.position => engineObject.Position,
            vectorType.localPosition => engineObject.LocalPosition,
            _ => throw new ArgumentOutOfRangeException(nameof(type)),
        };

        void SetVector(Vector3 vector)
        {
            if (type == vectorType.position) engineObject.Position = vector;
            else if (type == vectorType.localPosition) engineObject.LocalPosition = vector;
        }

        public V3Class SetX(float _x) { SetVector(GetVector with { X = _x }); return this; }
        public V3Class SetY(float _y) { SetVector(GetVector with { Y = _y }); return this; }
        public V3Class SetZ(float _z) { SetVector(GetVector with { Z = _z }); return this; }
        public V3Class AddX(float _x) => SetX(GetVector.X + _x);
    }

    public readonly struct V2Class(RectTransform engineObject, vectorType type)
    {
        Vector2 GetVector =>
            type == vectorType.anchoredPosition ? engineObject.AnchoredPosition : throw new ArgumentOutOfRangeException(nameof(type));

        public V2Class SetX(float _x)
        {
            engineObject.AnchoredPosition = GetVector with { X = _x };
            return this;
        }
    }
}

/// <summary>Finds authored fields of a component that were left without a value.</summary>
public static class SceneBehaviourExtensions
{
    /// <summary>The value of an authored field that the component can't do without.</summary>
    /// <exception cref="InvalidOperationException">
    /// The field has no value: the message names the field and the component's object.
    /// </exception>
    public static T Required<T>(this T? _value, Component _owner,
        [CallerArgumentExpression(nameof(_value))] string _field = "") where T : EngineObject =>
        _value.OrNull() ?? throw new InvalidOperationException($"{_field} has not been set on {_owner.Name}");

    /// <summary>An error for the first of these fields that has no value; null if all have one.</summary>
    public static Exception? CheckVariables(this Component _object, params ReadOnlySpan<string> _memberNames)
    {
        var type = _object.GetType();
        foreach (string name in _memberNames)
        {
            var field = type.GetField(name, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                ?? throw new Exception($"Couldn't find field {name} on SceneObject [{_object.Name}]");
            if (CheckNullField(field, _object) is { } error) return error;
        }
        return null;
    }

    /// <summary>Throws the error that <see cref="ValidateSerializableVariablesGetException"/> finds.</summary>
    public static void ValidateSerializableVariables(this Component _object, bool _onlyCheckInputType = false,
        bool _allowIgnoreValidation = true, params ReadOnlySpan<string> _excludedMembers)
    {
        _object.ValidateSerializableVariablesGetException(out var error, _onlyCheckInputType, _allowIgnoreValidation, _excludedMembers);
        if (error != null) throw error;
    }

    /// <summary>Like <see cref="CheckVariables"/>, but for all authored fields.</summary>
    /// <param name="_onlyCheckInputType">Skips the fields of base classes.</param>
    /// <param name="_allowIgnoreValidation">Skips fields marked with <see cref="IgnoreValidationAttribute"/>.</param>
    public static void ValidateSerializableVariablesGetException(this Component _object, out Exception? _error,
        bool _onlyCheckInputType = false, bool _allowIgnoreValidation = true, params ReadOnlySpan<string> _excludedMembers)
    {
        _error = null;
        var type = _object.GetType();
        foreach (var field in AuthoredMembers.Of(type).All.Select(member => member.Member).OfType<FieldInfo>())
        {
            if (_onlyCheckInputType && field.DeclaringType != type || _allowIgnoreValidation && DoesIgnoreValidation(field)) continue;
            if (!_excludedMembers.Contains(field.Name)) _error ??= CheckNullField(field, _object);
        }
    }

    public static bool DoesIgnoreValidation(FieldInfo _field) => _field.IsDefined(typeof(IgnoreValidationAttribute), inherit: true);

    /// <summary>Missing or destroyed.</summary>
    public static bool IsEngineNull(object? _object) => _object is null or EngineObject { IsDestroyed: true };

    static Exception? CheckNullField(FieldInfo field, Component owner)
    {
        object? value = field.GetValue(owner);
        string subject = $"{field.FieldType.Name} {field.Name}";
        if (value is System.Collections.IList list)
        {
            int missing = list.Cast<object?>().IndexOf(element => IsEngineNull(element));
            if (missing < 0) return null;
            subject += $" at array element {missing}";
        }
        else if (!IsEngineNull(value)) return null;
        return new($"{subject} has not been assigned in SceneObject {owner.Transform.GetFullName()} ({owner.GetType().FullName}). "
            + "Please assign it. Alternatively add a IgnoreValidation Attribute.");
    }
}

/// <summary>References to scene objects, and the parts of copies.</summary>
public static class EngineObjectExtensions
{
    // Cached, because lists instantiate a record for each row.
    static readonly ConcurrentDictionary<Type, FieldInfo[]> structureFields = new();

    /// <summary>Returns a real null if the object is missing or destroyed.</summary>
    public static T? SafeRef<T>(this T? _object) where T : EngineObject => _object.OrNull();

    /// <summary>Copies the structure's template, and returns a structure whose fields refer to the copy's parts.</summary>
    /// <param name="_useFirstComponent">If false, several components of one class on the same object are told apart by their order.</param>
    public static T InstantiateStructure<T>(this T _structure, Transform? _parent,
        bool _useFirstComponent = true) where T : InstantiatableStructure, new()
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
        if (list.GetType() is { IsGenericType: true } type && type.GetGenericTypeDefinition() == typeof(List<>))
            copy = (IList)Activator.CreateInstance(type)!;
        else if (declared.IsArray) copy = Array.CreateInstance(declared.GetElementType()!, list.Count);
        else return null;
        for (int i = 0; i < list.Count; i++)
        {
            if (copy.IsFixedSize) copy[i] = counterpart(list[i]);
            else copy.Add(counterpart(list[i]));
        }
        return copy;
    }

    public static T? GetSameComponentForDuplicate<T>(SceneObject _copyRoot, T _component, SceneObject _sourceRoot,
        bool singleComponent = true) where T : Component
    {
        var owner = GetSameSceneObjectForDuplicate(_copyRoot, _component.Object, _sourceRoot);
        if (owner is null) return null;
        int place = singleComponent ? 0 : Alike(_component.Object).IndexOf(_component);
        return Alike(owner).ElementAtOrDefault(place) as T;

        List<Component> Alike(SceneObject on) => [.. on.Components.Where(candidate => candidate.GetType() == _component.GetType())];
    }

    /// <summary>Finds a part's counterpart in a copy by its position among siblings; null if the part isn't below the root.</summary>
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

public static class Transforms
{
    /// <summary>The names from the root down, joined by "/". Stored preferences hold such paths.</summary>
    public static string GetFullName(this Transform? _transform) => _transform is null ? ""
        : _transform.Parent is null ? _transform.Object.Name
        : $"{GetFullName(_transform.Parent)}/{_transform.Object.Name}";

    public static string GetFullName(this SceneObject? _object) => GetFullName(_object?.Transform);
}
