using System.Collections;
using System.Collections.Concurrent;

namespace Engine;

/// <summary>How the values of a type are structured: as a list, a map or a single value.</summary>
sealed class ValueShape
{
    static readonly ConcurrentDictionary<Type, ValueShape> known = new();
    static readonly Type[] listInterfaces =
        [typeof(IEnumerable<>), typeof(IReadOnlyCollection<>), typeof(IReadOnlyList<>), typeof(ICollection<>), typeof(IList<>)];
    static readonly Type[] mapInterfaces = [typeof(IReadOnlyDictionary<,>), typeof(IDictionary<,>)];

    readonly Type type;
    readonly Type? made;

    ValueShape(Type type)
    {
        this.type = type;
        if (type == typeof(string)) return;
        if (type.IsArray)
        {
            ItemType = type.GetElementType();
            return;
        }
        var definition = type.IsGenericType ? type.GetGenericTypeDefinition() : null;
        if (Implemented(type, typeof(IDictionary<,>)) is { } map || mapInterfaces.Contains(definition) && (map = type) != null)
        {
            (KeyType, ItemType) = (map.GenericTypeArguments[0], map.GenericTypeArguments[1]);
            made = type.IsInterface ? typeof(Dictionary<,>).MakeGenericType(KeyType, ItemType) : type;
        }
        else if (listInterfaces.Contains(definition))
        {
            ItemType = type.GenericTypeArguments[0];
            made = typeof(List<>).MakeGenericType(ItemType);
        }
        else if (!type.IsInterface && Implemented(type, typeof(ICollection<>)) is { } list)
        {
            ItemType = list.GenericTypeArguments[0];
            made = type;
        }
    }

    /// <summary>The type of a list's or map's items; null for anything else.</summary>
    public Type? ItemType { get; }

    public Type? KeyType { get; }

    public bool IsMap => KeyType != null;

    public bool IsList => ItemType != null && KeyType is null;

    public static ValueShape Of(Type type) => known.GetOrAdd(type, static t => new(t));

    public object MakeList(IReadOnlyList<object?> items)
    {
        if (type.IsArray)
        {
            var array = Array.CreateInstance(ItemType!, items.Count);
            for (int i = 0; i < items.Count; i++) array.SetValue(items[i], i);
            return array;
        }
        object made = Activator.CreateInstance(this.made!, nonPublic: true)!;
        if (made is IList list)
        {
            foreach (var item in items) list.Add(item);
            return made;
        }
        var add = typeof(ICollection<>).MakeGenericType(ItemType!).GetMethod("Add")!;
        foreach (var item in items) add.Invoke(made, [item]);
        return made;
    }

    public IDictionary MakeMap() => (IDictionary)Activator.CreateInstance(made!, nonPublic: true)!;

    static Type? Implemented(Type type, Type definition) =>
        type.GetInterfaces().FirstOrDefault(i => i.IsGenericType && i.GetGenericTypeDefinition() == definition);
}
