using System.Diagnostics;
using System.Reflection;
using Engine;
using Newtonsoft.Json.Linq;

namespace Larkspur.GameFramework;

/// <summary>The services that are starting in one phase, in the order in which they began.</summary>
sealed class LoadingServicesCollection
{
    readonly OrderedDictionary<IService, RunningTaskServiceData> loadingServices = [];
    readonly List<IService> removeList = [];
    int addCounter;

    /// <summary>Raised for each task that has finished, with its duration in seconds.</summary>
    public event Action<IService, float>? OnServiceTaskComplete;

    /// <summary>One event for each finished task, in the format of Chromium's trace viewer.</summary>
    public JArray ChromeTraceEvents { get; } = [];

    public IEnumerable<IService> Services => loadingServices.Keys;

    public bool Empty => loadingServices.Count == 0;

    public bool ContainsService(IService service) => loadingServices.ContainsKey(service);

    public void AddService(IService service, InitServiceData? serviceData, Task initServiceTask) =>
        loadingServices[service] = new(initServiceTask, serviceData, ++addCounter);

    public void Clear() => loadingServices.Clear();

    /// <summary>Removes the services whose task has finished. A cancelled task counts as finished.</summary>
    /// <returns>The removed services; valid until the next call.</returns>
    /// <exception cref="AggregateException">A task failed.</exception>
    public IReadOnlyList<IService> PopCompletedInitServices()
    {
        removeList.Clear();
        foreach (var (service, running) in loadingServices)
        {
            if (!running.InitServiceTask.IsCompleted) continue;
            if (running.InitServiceTask.Exception is { } failure) throw failure;
            removeList.Add(service);
            running.StartStopwatch.Stop();
            long milliseconds = running.StartStopwatch.ElapsedMilliseconds;
            OnServiceTaskComplete?.Invoke(service, milliseconds / 1000f);
            AddCompletedServiceChromeTraceEvent(service, running, milliseconds);
        }
        foreach (var service in removeList) loadingServices.Remove(service);
        return removeList;
    }

    public async Task WaitUntilAllComplete()
    {
        while (!Empty)
        {
            await Wait.NextFrame();
            PopCompletedInitServices();
        }
    }

    void AddCompletedServiceChromeTraceEvent(IService service, RunningTaskServiceData taskData, long initTimeMs)
    {
        var arguments = new JObject { ["ms"] = initTimeMs };
        if (taskData.InitServiceData is { } record)
            arguments["dependencies"] = string.Join(", ", record.Dependencies.Select(d => d.Name).DefaultIfEmpty("None"));
        ChromeTraceEvents.Add(new JObject
        {
            ["pid"] = 1,
            ["tid"] = taskData.AddIndex,
            ["ts"] = (long)(taskData.StartTime * 1_000_000),        // microseconds
            ["dur"] = initTimeMs * 1000,
            ["ph"] = "X",
            ["name"] = $"{service.GetType().Name} ({initTimeMs}ms)",
            ["args"] = arguments,
        });
    }
}

/// <summary>How one service is created, and what it waits for before it starts.</summary>
sealed class InitServiceData(Type serviceType)
{
    public InitServiceData(Type serviceType, SceneObject template) : this(serviceType) => ServiceTemplate = template;

    public InitServiceData(Type serviceType, AssetReference<SceneObject> address) : this(serviceType) => ServiceAddress = address;

    public Type ServiceType { get; } = serviceType;

    /// <summary>The template that carries a component service.</summary>
    public SceneObject? ServiceTemplate { get; }

    /// <summary>The address to load the template from, instead of <see cref="ServiceTemplate"/>.</summary>
    public AssetReference<SceneObject>? ServiceAddress { get; }

    public IReadOnlyList<Type> Dependencies { get; private set; } = GetServiceDependencies(serviceType);

    /// <summary>The task that loads the template from its address; null until <see cref="LoadAsset"/> is called.</summary>
    public Task<SceneObject>? AssetLoadHandle { get; private set; }

    public static IReadOnlyList<Type> GetServiceDependencies(Type serviceType) =>
        serviceType.GetCustomAttribute<DependsOnAttribute>()?.Types ?? [];

    public void AddDependencies(IEnumerable<Type> types) => Dependencies = [.. Dependencies.Union(types)];

    public void LoadAsset() => AssetLoadHandle = ServiceAddress?.LoadAssetAsync();

    public override string ToString() => ServiceType.Name;
}

/// <summary>One running phase of a service's start-up.</summary>
/// <param name="initServiceData">The service's record in the first phase, null in the second.</param>
/// <param name="addIndex">The number of the task in its collection, from 1.</param>
sealed class RunningTaskServiceData(Task initServiceTask, InitServiceData? initServiceData, int addIndex)
{
    public readonly Stopwatch StartStopwatch = Stopwatch.StartNew();
    public readonly Task InitServiceTask = initServiceTask;
    public readonly InitServiceData? InitServiceData = initServiceData;

    /// <summary>Seconds since the program started.</summary>
    public readonly double StartTime = Clock.RealTimeSinceStart;
    public readonly int AddIndex = addIndex;
}
