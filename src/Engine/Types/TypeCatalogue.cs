using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Engine;

/// <summary>
/// The game's own classes, in a stable order, for templates, settings files, services and state-machine builders. No class is looked up
/// anywhere else, so that content can only name classes of the game.
/// </summary>
public static class TypeCatalogue
{
    static Type[] types = [];
    static Dictionary<string, List<Type>> byName = [];

    public static IReadOnlyList<Type> Types => types;

    public static IReadOnlyList<Assembly> Assemblies { get; private set; } = [];

    /// <summary>Sets the assemblies whose classes are included, the engine's first. Replaces any earlier choice.</summary>
    public static void Load(params Assembly[] assemblies)
    {
        Assembly[] chosen = [.. assemblies.Prepend(typeof(TypeCatalogue).Assembly).Distinct()];
        if (chosen.SequenceEqual(Assemblies)) return;
        Assemblies = chosen;
        types = [.. Assemblies.SelectMany(WrittenTypes)];
        byName = types.GroupBy(t => t.Name).ToDictionary(g => g.Key, g => g.ToList());
        foreach (var type in types)
            if (type.FullName is { } full && full != type.Name) byName.TryAdd(full, [type]);
    }

    /// <summary>All classes except compiler-generated ones, which are more than half, and slow the start merely by being loaded.</summary>
    static unsafe List<Type> WrittenTypes(Assembly assembly)
    {
        if (!assembly.TryGetRawMetadata(out byte* tables, out int length))
            return [.. assembly.GetTypes().Where(t => !t.Name.Contains('<'))];
        var reader = new MetadataReader(tables, length);
        var written = reader.TypeDefinitions.Where(type => !reader.GetString(reader.GetTypeDefinition(type).Name).Contains('<'));
        return [.. written.Select(type => assembly.ManifestModule.ResolveType(MetadataTokens.GetToken(type)))];
    }

    /// <summary>Finds a class by its short or full name that is assignable to <paramref name="mustBe"/>.</summary>
    /// <exception cref="ContentException">There is none, or more than one: the message names the closest, or all that match.</exception>
    public static Type Find(string name, Type mustBe)
    {
        var fitting = byName.TryGetValue(name, out var found) ? found.FindAll(mustBe.IsAssignableFrom) : [];
        if (fitting.Count == 1) return fitting[0];
        if (fitting.Count > 1)
            throw new ContentException($"{name} is ambiguous: write {string.Join(" or ", fitting.Select(t => t.FullName))}.");
        var candidates = types.Where(t => mustBe.IsAssignableFrom(t) && !t.IsAbstract).Select(t => t.Name);
        throw new ContentException($"There is no {mustBe.Name} called {name}.{NearestName.Suggest(name, candidates)}");
    }

    /// <summary>Finds a class by name; null if there is none or the name is ambiguous.</summary>
    public static Type? TryFind(string name, Type mustBe) =>
        byName.TryGetValue(name, out var found) && found.FindAll(mustBe.IsAssignableFrom) is [var only] ? only : null;

    /// <summary>All concrete classes assignable to <typeparamref name="T"/>, in catalogue order.</summary>
    public static IEnumerable<Type> ConcreteTypesOf<T>() =>
        types.Where(t => !t.IsAbstract && !t.ContainsGenericParameters && typeof(T).IsAssignableFrom(t));
}
