using System.Diagnostics;
using System.Reflection;
using Engine;

namespace Larkspur.GameFramework;

/// <summary>
/// Creates every service and starts them in two phases: first their essentials, in dependency order; then, when all have finished
/// these, their final work, all at once. One provider lives for the whole run.
/// </summary>
public sealed partial class ServiceProvider
{
    readonly GameSettings gameSettings;
    readonly ServiceTypeSearcher serviceTypeSearcher;
    readonly IReadOnlyList<Type>? initServiceTypes;
    readonly bool includeTestServices, injectStaticDependencies;

    /// <summary>The game's provider: it finds the services itself.</summary>
    /// <param name="injectStaticDependencies">Also injects services into the static fields of classes that aren't services.</param>
    public ServiceProvider(GameSettings gameSettings, bool injectStaticDependencies)
        : this(gameSettings, null, false, injectStaticDependencies) { }

    /// <summary>A provider for exactly these service classes, with default settings.</summary>
    public ServiceProvider(IEnumerable<Type> initServiceTypes, bool includeTestServices, bool injectStaticDependencies)
        : this(SettingsAsset.Create<GameSettings>(), [.. initServiceTypes.Distinct()], includeTestServices, injectStaticDependencies) { }

    internal ServiceProvider(GameSettings gameSettings, IReadOnlyList<Type>? initServiceTypes, bool includeTestServices,
        bool injectStaticDependencies)
    {
        this.gameSettings = gameSettings;
        this.initServiceTypes = initServiceTypes;
        this.includeTestServices = includeTestServices;
        this.injectStaticDependencies = injectStaticDependencies;
        serviceTypeSearcher = new(gameSettings);
        essentialsLoadingServices.OnServiceTaskComplete += (service, seconds) => OnServiceInitEssentialsComplete?.Invoke(service, seconds);
        finalLoadingServices.OnServiceTaskComplete += (service, seconds) => OnServiceInitFinalComplete?.Invoke(service, seconds);
        Instance = this;
    }

    /// <summary>The provider created last.</summary>
    public static ServiceProvider? Instance { get; private set; }

    public static event Action<IService>? OnServiceInitEssentialsStart;
    public static event Action<IService>? OnServiceInitFinalStart;

    /// <summary>Raised with the duration in seconds; 0 if the work was synchronous.</summary>
    public static event Action<IService, float>? OnServiceInitEssentialsComplete;

    /// <inheritdoc cref="OnServiceInitEssentialsComplete"/>
    public static event Action<IService, float>? OnServiceInitFinalComplete;

    public IReadOnlyList<Type> AllGameTypes => serviceTypeSearcher.AllGameTypes;

    [ProgramLoad]
    static void Init()
    {
        Instance = null;
        foreach (var forget in caches) forget();
        caches.Clear();
        OnServiceInitEssentialsStart = OnServiceInitFinalStart = null;
        OnServiceInitEssentialsComplete = OnServiceInitFinalComplete = null;
    }

    bool IsVerbose => gameSettings.FrameworkBootstrapperLogging == LogLevel.Verbose;

    void VerboseLog(string text)
    {
        if (IsVerbose) EngineLog.Info(text);
    }

    // Looking up services, and waiting for one that is still starting.

    /// <summary>
    /// Callbacks that empty each <see cref="ServiceCache{T}"/> in use, so that a new run in the same process starts afresh.
    /// </summary>
    static readonly List<Action> caches = [];

    /// <summary>Each service under its class, its base classes and its contracts, from the moment it begins to start.</summary>
    readonly Dictionary<Type, IService> serviceLookup = [];

    readonly HashSet<IService> initialisedServices = [];
    readonly Dictionary<Type, List<Action>> serviceInitialisedCallbacks = [];
    bool allServicesInitialised;

    public static bool Ready => Instance != null;

    static ServiceProvider Existing => Instance ?? throw new InvalidOperationException("No service provider has yet been created");

    /// <exception cref="InvalidOperationException">No such service has begun to start.</exception>
    public static T GetService<T>() where T : class => ServiceCache<T>.Instance ?? Remember((T)GetService(typeof(T)));

    public static T? TryGetService<T>() where T : class =>
        ServiceCache<T>.Instance ?? (TryGetService(typeof(T)) is T found ? Remember(found) : null);

    public static IService GetService(Type type) =>
        Existing.serviceLookup.TryGetValue(type, out var service) ? service
            : throw new InvalidOperationException($"No initialised service found of type {type.FullName}");

    public static IService? TryGetService(Type type) => Instance?.serviceLookup.GetValueOrDefault(type);

    public static T[] GetServices<T>() where T : class => [.. Existing.services.OfType<T>()];

    /// <summary>Whether such a service has finished its essentials.</summary>
    public static bool ServiceFullyInitialised<T>() where T : class => ServiceFullyInitialised(typeof(T));

    /// <inheritdoc cref="ServiceFullyInitialised{T}"/>
    public static bool ServiceFullyInitialised(Type type) =>
        TryGetService(type) is { } service && Instance!.initCompleteServices.Contains(service);

    /// <summary>
    /// Calls back with the service, immediately or once it has finished its essentials. During start-up <typeparamref name="T"/>
    /// must be the service's own class.
    /// </summary>
    public static void OnInitialised<T>(Action<T> callback) where T : class
    {
        var provider = Existing;
        if (provider.allServicesInitialised || TryGetService(typeof(T)) is { } service && provider.initialisedServices.Contains(service))
        {
            callback(GetService<T>());
            return;
        }
        if (!provider.serviceInitialisedCallbacks.TryGetValue(typeof(T), out var callbacks))
            provider.serviceInitialisedCallbacks.Add(typeof(T), callbacks = []);
        callbacks.Add(() => callback(GetService<T>()));
    }

    /// <inheritdoc cref="OnInitialised{T}"/>
    public static Task<T> OnInitialisedAsync<T>() where T : class
    {
        var source = new TaskCompletionSource<T>();
        OnInitialised<T>(service => source.TrySetResult(service));
        return source.Task;
    }

    static T Remember<T>(T service) where T : class
    {
        ServiceCache<T>.Instance = service;
        caches.Add(static () => ServiceCache<T>.Instance = null);
        return service;
    }

    // Creating the services, one after another.

    async Task<Dictionary<InitServiceData, IService>> CreateServices(InitServiceData[] records)
    {
        var container = new SceneObject("Larkspur.ServiceProvider");
        Scenes.KeepAcrossScenes(container);
        foreach (var record in records) record.LoadAsset();         // all at once, so that downloads overlap
        var created = new Dictionary<InitServiceData, IService>();
        foreach (var record in records)
        {
            VerboseLog($"ServiceProvider@ Instantiating service for type {record}...");
            var stopwatch = Stopwatch.StartNew();
            var service = await CreateService(record, container);
            created.Add(record, service);
            services.Add(service);
            VerboseLog($"ServiceProvider@ Finished instantiating service for type {record}, took {stopwatch.ElapsedMilliseconds}ms");
        }
        return created;
    }

    static async Task<IService> CreateService(InitServiceData record, SceneObject container)
    {
        if (record.ServiceTemplate != null) return FromTemplate(record, record.ServiceTemplate, container);
        if (record.AssetLoadHandle is null) return (IService)Activator.CreateInstance(record.ServiceType, nonPublic: true)!;
        SceneObject template;
        try { template = await record.AssetLoadHandle; }
        catch (Exception error)
        {
            throw new InvalidOperationException(
                $"The template of {record.ServiceType.FullName} could not be loaded from \"{record.ServiceAddress}\": "
                + error.Message, error);
        }
        return FromTemplate(record, template, container);
    }

    static IService FromTemplate(InitServiceData record, SceneObject template, SceneObject container)
    {
        var instance = template.Instantiate(container);
        instance.Name = instance.Name.Replace("(Clone)", "");
        return instance.GetComponent(record.ServiceType) as IService
            ?? throw new InvalidOperationException($"{record} service component was not found on service template: {template}");
    }

    // Injecting services into fields, which are matched by their declared type.

    const BindingFlags AnyField = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <param name="dependsOn">
    /// Selects the first pass, right before the service's essentials; the second comes after all essentials.
    /// </param>
    static void InjectServicesDependencies(object obj, bool dependsOn) =>
        Inject(obj.GetType(), obj, AnyField | BindingFlags.Instance, dependsOn);

    static void InjectStaticServiceDependencies(Type type, bool dependsOn) =>
        Inject(type, null, AnyField | BindingFlags.DeclaredOnly, dependsOn);

    static void Inject(Type type, object? obj, BindingFlags fields, bool dependsOn)
    {
        var required = GetInjectTypes(type, dependsOn);
        var optional = GetOptionalInjections(type);
        if (required.Count + optional.Count == 0) return;
        foreach (var field in type.GetFields(fields))
        {
            bool isRequired = required.Contains(field.FieldType);
            if (!isRequired && !optional.Contains(field.FieldType)) continue;
            if (field.IsInitOnly)
                throw new InvalidOperationException($"Injectable field {field.Name} on {field.DeclaringType!.FullName} cannot be readonly");
            field.SetValue(obj, isRequired ? GetService(field.FieldType) : TryGetService(field.FieldType));
        }
    }

    static IReadOnlyList<Type> GetInjectTypes(Type type, bool dependsOn) =>
        (dependsOn ? type.GetCustomAttribute<DependsOnAttribute>()?.Types : type.GetCustomAttribute<InjectAttribute>()?.Types) ?? [];

    static IReadOnlyList<Type> GetOptionalInjections(Type type) => type.GetCustomAttribute<InjectOptionalAttribute>()?.Types ?? [];
}
