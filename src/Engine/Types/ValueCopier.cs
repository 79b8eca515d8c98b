using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>
/// Copies authored values: lists, maps and records are cloned; scene objects, components and settings assets stay the same unless they are
/// part of what is being copied; everything else is shared.
/// </summary>
sealed class ValueCopier
{
    static readonly ConcurrentDictionary<Type, Way> ways = new();

    readonly Dictionary<object, object> copies = new(ReferenceEqualityComparer.Instance);

    enum Way { Share, List, Map, Record, Event, Own }

    /// <summary>Registers an object's counterpart in the copy.</summary>
    public void Add(object original, object copy) => copies.Add(original, copy);

    /// <summary>Copies all authored members from one object to another of the same class.</summary>
    public void CopyMembers(object from, object to)
    {
        if (from is IAuthoredCallbacks storing) storing.BeforeStoring();
        foreach (var member in AuthoredMembers.Of(from.GetType()).All)
        {
            object? value;
            try { value = member.Get(from); }
            catch (Exception error)
            {
                throw new InvalidOperationException($"{member.Member.DeclaringType!.Name}.{member.Name} can't be read for a copy: "
                    + $"{error.Message} Mark it [NotAuthored] if it is no authored value.", error);
            }
            member.Set(to, member.HoldsRunningState ? Own(value) : Copy(value));
        }
        if (to is IAuthoredCallbacks loading) loading.AfterLoading();
    }

    public object? Copy(object? value)
    {
        if (value is null) return null;
        var way = WayOf(value.GetType());
        if (way == Way.Share) return value;
        if (way == Way.Own || copies.ContainsKey(value)) return Own(value);
        return way switch
        {
            Way.List => CopyList(value),
            Way.Map => CopyMap((IDictionary)value),
            Way.Event => ((AuthoredEvent)value).CopyWith(Copy),
            _ => CopyRecord(value),
        };
    }

    /// <summary>The object's counterpart in the copy, or the object itself if it isn't part of the copy.</summary>
    object? Own(object? value)
    {
        if (value is null) return null;
        if (value is Transform transform)
            return copies.TryGetValue(transform.Object, out var owner) ? ((SceneObject)owner).Transform : transform;
        return copies.GetValueOrDefault(value, value);
    }

    object CopyList(object value)
    {
        var shape = ValueShape.Of(value.GetType());
        if (value is Array array && WayOf(shape.ItemType!) == Way.Share && shape.ItemType!.IsValueType)
            return Remember(value, array.Clone());
        var items = new List<object?>();
        foreach (var item in (IEnumerable)value) items.Add(Copy(item));
        return Remember(value, shape.MakeList(items));
    }

    object CopyMap(IDictionary map)
    {
        var made = ValueShape.Of(map.GetType()).MakeMap();
        copies[map] = made;
        foreach (DictionaryEntry entry in map) made.Add(Copy(entry.Key)!, Copy(entry.Value));
        return made;
    }

    object CopyRecord(object value)
    {
        object made = Activator.CreateInstance(value.GetType(), nonPublic: true)!;
        if (!value.GetType().IsValueType) copies[value] = made;
        CopyMembers(value, made);
        return made;
    }

    object Remember(object original, object copy) => copies[original] = copy;

    static Way WayOf(Type type) => ways.GetOrAdd(type, static t => FindWay(t));

    static Way FindWay(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || typeof(Delegate).IsAssignableFrom(type)) return Way.Share;
        if (typeof(EngineObject).IsAssignableFrom(type) || typeof(Transform).IsAssignableFrom(type)) return Way.Own;
        if (typeof(AuthoredEvent).IsAssignableFrom(type)) return Way.Event;
        var shape = ValueShape.Of(type);
        if (shape.IsMap) return typeof(IDictionary).IsAssignableFrom(type) && HasConstructor(type) ? Way.Map : Way.Share;
        if (shape.IsList) return type.IsArray && type.GetArrayRank() == 1 || HasConstructor(type) ? Way.List : Way.Share;
        if (!TypeCatalogue.Assemblies.Contains(type.Assembly)) return Way.Share;
        if (type.IsValueType)
            return AuthoredMembers.Of(type).All.Any(m => !m.Type.IsValueType && m.Type != typeof(string)) ? Way.Record : Way.Share;
        return HasConstructor(type) && AuthoredMembers.Of(type).All.Count > 0 ? Way.Record : Way.Share;
    }

    static bool HasConstructor(Type type) => !type.IsAbstract
        && type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, []) != null;
}
