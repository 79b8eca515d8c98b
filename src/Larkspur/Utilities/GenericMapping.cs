using Engine;

namespace Larkspur.Utilities;

/// <summary>A key with its value, as listed in settings.</summary>
public class GenericMapping<TKey, TValue> : GenericMappingBase
{
    public TKey key = default!;
    public TValue value = default!;

    public override string ToString() => $"{key} -> {value}";
}

/// <summary>The base class of authored key-value pairs.</summary>
public abstract class GenericMappingBase;

/// <summary>Lookups in authored lists of pairs. A missing list counts as empty; if a key occurs twice, the first pair counts.</summary>
public static class GenericMappingUtility
{
    public static TValue? Get<TKey, TValue>(this IReadOnlyList<GenericMapping<TKey, TValue>>? _mappings, TKey _key,
        TValue? _default = default) =>
        _mappings.Get(mapping => Equals(mapping.key, _key), _default);

    public static TValue? Get<TKey, TValue>(this IReadOnlyList<GenericMapping<TKey, TValue>>? _mappings,
        Predicate<GenericMapping<TKey, TValue>> _predicate, TValue? _default = default)
    {
        foreach (var mapping in _mappings ?? [])
            if (_predicate(mapping)) return mapping.value;
        return _default;
    }

    /// <summary>Passes the key's value to a callback; false if there is none.</summary>
    public static bool ForValue<TKey, TValue>(this IReadOnlyList<GenericMapping<TKey, TValue>>? _mappings, TKey _key,
        Action<TValue>? _callback, bool _nullCheck = true)
    {
        var found = _mappings?.FirstOrDefault(mapping => Equals(mapping.key, _key));
        if (found is null || (_nullCheck && SceneBehaviourExtensions.IsEngineNull(found.value))) return false;
        _callback?.Invoke(found.value);
        return true;
    }

    /// <summary>Here the last pair with a key counts.</summary>
    public static Dictionary<TKey, TValue> ToDictionary<TKey, TValue>(this IEnumerable<GenericMapping<TKey, TValue>>? _mappings)
        where TKey : notnull
    {
        var result = new Dictionary<TKey, TValue>();
        int index = 0;
        foreach (var mapping in _mappings ?? [])
        {
            if (mapping.key is null)
                EngineLog.Warning($"Invalid key value at index {index} in generic mapping. Can't have null key value in dictionary");
            else result[mapping.key] = mapping.value;
            index++;
        }
        return result;
    }

    /// <summary>Shows the objects of one key and hides those of all others; false when no pair has the key.</summary>
    /// <param name="_persistStates">If true, objects that belong to both the chosen key and another aren't hidden in between.</param>
    public static bool SetActiveToggle<TKey>(this IReadOnlyList<ToggleMapping<TKey>>? _mappings, TKey _key, bool _persistStates = false) =>
        Switch(_mappings, _key, _persistStates, static thing => thing, static (thing, on) =>
        {
            if (thing != null && thing.ActiveSelf != on) thing.SetActive(on);
        });

    /// <inheritdoc cref="SetActiveToggle{TKey}(IReadOnlyList{ToggleMapping{TKey}}?, TKey, bool)"/>
    public static bool SetActiveToggle<TKey>(this IReadOnlyList<ComplexToggleMapping<TKey>>? _mappings, TKey _key,
        bool _persistStates = false) =>
        Switch(_mappings, _key, _persistStates, static target => target.Target, static (target, on) => target.Enabled = on);

    static bool Switch<TKey, TTarget>(IReadOnlyList<GenericMapping<TKey, TTarget[]>>? mappings, TKey key, bool persistStates,
        Func<TTarget, EngineObject?> objectOf, Action<TTarget, bool> set)
    {
        if (mappings is null) return false;
        // Unless states persist, a later pair with the same key replaces the earlier one, whose objects are then left as they are.
        var chosen = persistStates
            ? mappings.FirstOrDefault(mapping => mapping is not null && Equals(mapping.key, key))
            : mappings.LastOrDefault(mapping => mapping is not null && Equals(mapping.key, key));
        var kept = persistStates && chosen?.value != null ? chosen.value.Select(objectOf).ToHashSet() : [];
        foreach (var mapping in mappings)
        {
            if (mapping is null || ReferenceEquals(mapping, chosen) || (!persistStates && Equals(mapping.key, key))) continue;
            foreach (var target in mapping.value ?? [])
                if (!kept.Contains(objectOf(target))) set(target, false);
        }
        foreach (var target in chosen?.value ?? []) set(target, true);
        return chosen is not null;
    }
}

public sealed class BoolStateComplexToggleMapping : ComplexToggleMapping<bool>;

public sealed class BoolStateToggleMapping : ToggleMapping<bool>;

/// <summary>The targets that are enabled while their key is chosen.</summary>
public class ComplexToggleMapping<TKey> : GenericMapping<TKey, ToggleTarget[]>;

/// <summary>The objects that are shown while their key is chosen.</summary>
public class ToggleMapping<TKey> : GenericMapping<TKey, SceneObject[]>;

/// <summary>Something that can be toggled: an object, a component, or whether a control can be used.</summary>
public struct ToggleTarget
{
    public enum ToggleMethod { ObjectActive = 0, ComponentEnabled = 1, Interactable = 2 }

    [Authored] EngineObject? target;
    [Authored] ToggleMethod toggleType;

    /// <summary>Null if set to something that can't be toggled.</summary>
    [NotAuthored] public EngineObject? Target
    {
        readonly get => target;
        set => target = IsTypeUsable(value) ? value : null;
    }

    [NotAuthored] public ToggleMethod ToggleType { readonly get => toggleType; set => toggleType = value; }

    public readonly bool Valid => target != null;

    [NotAuthored] public readonly bool Enabled
    {
        get => target.OrNull() switch
        {
            SceneObject thing => thing.ActiveSelf,
            Selectable control when toggleType == ToggleMethod.Interactable => control.Interactable,
            Component component => component.Enabled,
            _ => false,
        };
        set
        {
            switch (target.OrNull())
            {
                case SceneObject thing: thing.SetActive(value); break;
                case Selectable control when toggleType == ToggleMethod.Interactable: control.Interactable = value; break;
                case Component component: component.Enabled = value; break;
            }
        }
    }

    public static bool IsTypeUsable(EngineObject? _object) => _object.OrNull() is SceneObject or Component;

    public override readonly int GetHashCode() => Valid ? target!.GetHashCode() : 0;
    public override readonly bool Equals(object? _other) =>
        _other is ToggleTarget other && ReferenceEquals(target, other.target) && toggleType == other.toggleType;
    public override readonly string ToString() => Valid ? target!.ToString() : "[Null]";
}
