using System.Reflection;
using System.Runtime.CompilerServices;
using Engine;

namespace Larkspur.Utilities;

/// <summary>Finds authored fields of a component that were left without a value.</summary>
public static class SceneBehaviourExtensions
{
    /// <summary>What an authored field holds, where the component can't do without.</summary>
    /// <exception cref="InvalidOperationException">It holds nothing: the message names the field and the component's object.</exception>
    public static T Required<T>(this T? _value, Component _owner, [CallerArgumentExpression(nameof(_value))] string _field = "") where T : EngineObject =>
        _value.OrNull() ?? throw new InvalidOperationException($"{_field} has not been set on {_owner.Name}");

    /// <summary>The first field of a component that must have a value and has none; null when all is well.</summary>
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

    /// <summary>As for <see cref="CheckVariables"/>, for all authored fields that aren't marked <see cref="IgnoreValidationAttribute"/>.</summary>
    public static Exception? ValidateSerializableVariables(this Component _object)
    {
        foreach (var member in AuthoredMembers.Of(_object.GetType()).All)
            if (member.Member is FieldInfo field && !DoesIgnoreValidation(field) && CheckNullField(field, _object) is { } error) return error;
        return null;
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
        return new($"{subject} has not been assigned in SceneObject {owner.Transform.GetFullName()} ({owner.GetType().FullName}). Please assign it. Alternatively add a IgnoreValidation Attribute.");
    }
}
