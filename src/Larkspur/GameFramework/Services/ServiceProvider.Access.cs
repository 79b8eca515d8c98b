namespace Larkspur.GameFramework;

// Looking services up, and waiting for one that is still starting.
public sealed partial class ServiceProvider
{
    /// <summary>How to empty each <see cref="ServiceCache{T}"/> in use, so that a new run in the same process starts afresh.</summary>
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
    /// Calls back with the service, now or when it has finished its essentials. During start-up <typeparamref name="T"/> must
    /// be the service's own class.
    /// </summary>
    public static void OnInitialised<T>(Action<T> callback) where T : class
    {
        var provider = Existing;
        if (provider.allServicesInitialised || TryGetService(typeof(T)) is { } service && provider.initialisedServices.Contains(service))
        {
            callback(GetService<T>());
            return;
        }
        if (!provider.serviceInitialisedCallbacks.TryGetValue(typeof(T), out var callbacks)) provider.serviceInitialisedCallbacks.Add(typeof(T), callbacks = []);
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
}
