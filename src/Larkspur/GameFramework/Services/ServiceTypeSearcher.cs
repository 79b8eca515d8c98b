using System.Reflection;
using Engine;

namespace Larkspur.GameFramework;

/// <summary>Finds the services among the game's own classes and says how each is created.</summary>
sealed class ServiceTypeSearcher(GameSettings gameSettings)
{
    Type[]? allGameTypesCache;

    /// <summary>Every class of the game, except those of the engine and of assemblies that the settings exclude.</summary>
    public IReadOnlyList<Type> AllGameTypes => allGameTypesCache ??= [.. FindAllGameTypes()];

    IEnumerable<Type> FindAllGameTypes()
    {
        if (gameSettings == null) throw new InvalidOperationException("Game settings is null");
        var assemblies = TypeCatalogue.Assemblies
            .Where(a => a != typeof(TypeCatalogue).Assembly && !gameSettings.ExcludeAssemblies.Exists(e => e.IsMatch(a.GetName().Name!)))
            .ToHashSet();
        var types = TypeCatalogue.Types.Where(t => assemblies.Contains(t.Assembly)).ToArray();
        if (gameSettings.FrameworkBootstrapperLogging == LogLevel.Verbose)
        {
            var sizes = types.CountBy(t => t.Assembly).OrderByDescending(a => a.Value)
                .Select(a => $"{a.Key.GetName().Name}, total types: {a.Value}");
            EngineLog.Info($"ServiceProvider@ Found {assemblies.Count} non-excluded assemblies:\n{string.Join('\n', sizes)}");
        }
        return types;
    }

    /// <summary>The service classes to start; of an inheritance chain, only the most derived.</summary>
    public List<Type> FindServiceTypes(bool includeTestServices)
    {
        var candidates = AllGameTypes.Where(t => t is { IsClass: true, IsAbstract: false, ContainsGenericParameters: false }
            && typeof(IService).IsAssignableFrom(t)
            && (includeTestServices || !t.IsDefined(typeof(TestServiceAttribute)))).ToList();
        var bases = new HashSet<Type>();
        foreach (var candidate in candidates)
            for (var above = candidate.BaseType; above != null; above = above.BaseType) bases.Add(above);
        candidates.RemoveAll(bases.Contains);
        return candidates;
    }

    /// <summary>The start-up records of the services, in the order in which they are created.</summary>
    /// <param name="initServiceTypes">Exactly these classes; if null, finds them.</param>
    /// <exception cref="InvalidOperationException">A component service has no template.</exception>
    public InitServiceData[] CreateInitServiceData(bool includeTestServices, IReadOnlyList<Type>? initServiceTypes)
    {
        var records = new List<InitServiceData>();
        foreach (var type in initServiceTypes ?? FindServiceTypes(includeTestServices))
        {
            if (!typeof(Component).IsAssignableFrom(type)) records.Add(new(type));
            else if (CreateInitDataForComponentService(type) is { } record) records.Add(record);
        }
        SetupServiceInitDataDependencies(records);
        return gameSettings.MatchTemplateOrderForInitialisation ? [.. records.OrderBy(GetTemplateIndex)] : [.. records];
    }

    static void SetupServiceInitDataDependencies(List<InitServiceData> records)
    {
        var byType = records.ToDictionary(r => r.ServiceType);
        foreach (var record in records)
            foreach (var following in record.ServiceType.GetCustomAttribute<InitPrecedesAttribute>()?.Types ?? [])
                if (byType.TryGetValue(following, out var waiting)) waiting.AddDependencies([record.ServiceType]);
    }

    /// <summary>The record of a component service; null if it is optional and has no template.</summary>
    InitServiceData? CreateInitDataForComponentService(Type serviceType)
    {
        if (gameSettings.ServiceTemplates.Find(t => t != null && t.GetComponent(serviceType) != null) is { } template)
            return new(serviceType, template);
        var asset = gameSettings.ServiceAssets.Find(
            one => one.ServiceTemplateAsset is { IsKeyValid: true } && one.ServiceType.Type == serviceType);
        if (asset is not null) return new(serviceType, asset.ServiceTemplateAsset!);
        if (serviceType.IsDefined(typeof(OptionalAttribute))) return null;
        throw new InvalidOperationException($"{serviceType.Name} is a scene-component-based service but has no template object or remote "
            + "address assigned in the game settings");
    }

    /// <summary>A service's position when the order of the templates counts. Services that aren't components come last.</summary>
    int GetTemplateIndex(InitServiceData record)
    {
        if (!typeof(Component).IsAssignableFrom(record.ServiceType)) return int.MaxValue;
        int asset = gameSettings.ServiceAssets.FindIndex(a => a.ServiceType.Type == record.ServiceType);
        if (asset >= 0) return asset;
        int template = gameSettings.ServiceTemplates.FindIndex(t => t != null && t.GetComponent(record.ServiceType) != null);
        return template >= 0 ? gameSettings.ServiceAssets.Count + template : int.MaxValue;
    }
}

/// <summary>A service class by its full name, as in the settings. Finds only the game's own classes.</summary>
public readonly struct ServiceType(string? typeName) : IEquatable<ServiceType>
{
    public static readonly ServiceType None;

    readonly string? typeName = typeName;

    /// <summary>The class; null if the game has none with this name.</summary>
    public Type? Type
    {
        get
        {
            string? name = typeName;
            return IsEmpty ? null : TypeCatalogue.Types.FirstOrDefault(t => t.FullName == name);
        }
    }

    bool IsEmpty => string.IsNullOrWhiteSpace(typeName);

    public static ServiceType Parse(string typeName) => new(typeName);

    public static bool operator ==(ServiceType left, ServiceType right) => left.typeName == right.typeName || left.IsEmpty && right.IsEmpty;

    public static bool operator !=(ServiceType left, ServiceType right) => !(left == right);

    public bool Equals(ServiceType other) => this == other;

    public override bool Equals(object? obj) => obj is ServiceType other && this == other;

    public override int GetHashCode() => IsEmpty ? 0 : typeName!.GetHashCode();

    public override string ToString() => IsEmpty ? "<None>" : Type?.FullName ?? $"<Not Found> ({typeName})";
}
