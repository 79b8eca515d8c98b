using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Engine;

/// <summary>
/// The game's own classes, in a stable order. It serves templates, settings files, services and state-machine builders; no
/// class is looked up anywhere else, so that content can name only what belongs to the game.
/// </summary>
public static class TypeCatalogue
{
    static Type[] types = [];
    static Dictionary<string, List<Type>> byName = [];

    public static IReadOnlyList<Type> Types => types;

    public static IReadOnlyList<Assembly> Assemblies { get; private set; } = [];

    /// <summary>Sets the assemblies whose classes count, engine first. Replaces an earlier choice.</summary>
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

    /// <summary>All but those that the compiler has made. They are the greater half, and merely loading them slows the start.</summary>
    static unsafe List<Type> WrittenTypes(Assembly assembly)
    {
        if (!assembly.TryGetRawMetadata(out byte* tables, out int length))
            return [.. assembly.GetTypes().Where(t => !t.Name.Contains('<'))];
        var reader = new MetadataReader(tables, length);
        var written = reader.TypeDefinitions.Where(type => !reader.GetString(reader.GetTypeDefinition(type).Name).Contains('<'));
        return [.. written.Select(type => assembly.ManifestModule.ResolveType(MetadataTokens.GetToken(type)))];
    }

    /// <summary>A class by its short or full name that fits <paramref name="mustBe"/>.</summary>
    /// <exception cref="ContentException">There is none, or several: the message names the nearest.</exception>
    public static Type Find(string name, Type mustBe)
    {
        var fitting = byName.TryGetValue(name, out var found) ? found.FindAll(mustBe.IsAssignableFrom) : [];
        if (fitting.Count == 1) return fitting[0];
        if (fitting.Count > 1)
            throw new ContentException($"{name} is ambiguous: write {string.Join(" or ", fitting.Select(t => t.FullName))}.");
        var candidates = types.Where(t => mustBe.IsAssignableFrom(t) && !t.IsAbstract).Select(t => t.Name);
        throw new ContentException($"There is no {mustBe.Name} called {name}.{NearestName.Suggest(name, candidates)}");
    }

    /// <summary>A class by name, or null when there is none or it is ambiguous.</summary>
    public static Type? TryFind(string name, Type mustBe) =>
        byName.TryGetValue(name, out var found) && found.FindAll(mustBe.IsAssignableFrom) is [var only] ? only : null;

    /// <summary>All concrete classes that fit <typeparamref name="T"/>, in catalogue order.</summary>
    public static IEnumerable<Type> ConcreteTypesOf<T>() =>
        types.Where(t => !t.IsAbstract && !t.ContainsGenericParameters && typeof(T).IsAssignableFrom(t));
}
