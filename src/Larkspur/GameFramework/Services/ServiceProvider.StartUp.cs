using System.Reflection;
using Engine;

namespace Larkspur.GameFramework;

// The two phases of the start-up.
public sealed partial class ServiceProvider
{
    /// <summary>In order of creation.</summary>
    readonly List<IService> services = [];

    readonly HashSet<IService> initCompleteServices = [];
    readonly HashSet<Type> initCompleteServiceTypes = [];
    readonly LoadingServicesCollection essentialsLoadingServices = new(), finalLoadingServices = new();

    /// <summary>Creates and starts every service. Fails with the first error; services created by then remain.</summary>
    public async Task InitServicesAsync()
    {
        var records = serviceTypeSearcher.CreateInitServiceData(includeTestServices, initServiceTypes);
        if (IsVerbose) LogServices(records);
        essentialsLoadingServices.Clear();
        finalLoadingServices.Clear();
        var nonServiceTypes = injectStaticDependencies ? FindNonServiceTypes() : [];

        var created = await CreateServices(records);
        await InitServiceEssentials(records, created);

        foreach (var type in nonServiceTypes) InjectStaticServiceDependencies(type, dependsOn: true);
        allServicesInitialised = true;
        serviceInitialisedCallbacks.Clear();
        initialisedServices.Clear();
        foreach (var service in services) InjectServicesDependencies(service, dependsOn: false);
        foreach (var type in nonServiceTypes) InjectStaticServiceDependencies(type, dependsOn: false);

        await InitServiceFinals();
        OutputChromeTraceJsonDump();
    }

    /// <summary>The classes that aren't services, but want some injected into their static fields.</summary>
    List<Type> FindNonServiceTypes() =>
        [.. AllGameTypes.Where(t => t is { IsClass: true, ContainsGenericParameters: false } && !typeof(IService).IsAssignableFrom(t)
            && t.IsDefined(typeof(ServiceTypesAttribute)) && (includeTestServices || !t.IsDefined(typeof(TestServiceAttribute))))];

    async Task InitServiceEssentials(InitServiceData[] records, Dictionary<InitServiceData, IService> created)
    {
        var initEssentialServices = records.ToList();
        var started = new HashSet<InitServiceData>();
        while (initEssentialServices.Count > 0 || !essentialsLoadingServices.Empty)
        {
            started.Clear();
            foreach (var record in initEssentialServices)
            {
                if (!record.Dependencies.All(IsSatisfied)) continue;
                started.Add(record);
                var service = created[record];
                RegisterService(service);
                InjectServicesDependencies(service, dependsOn: true);
                CallServiceInitEssentials(service, record);
            }
            if (started.Count == 0 && essentialsLoadingServices.Empty) ThrowCircularDependencyError(initEssentialServices);
            initEssentialServices.RemoveAll(started.Contains);
            foreach (var service in essentialsLoadingServices.PopCompletedInitServices()) CompleteEssentials(service);
            await Wait.NextFrame();
        }
    }

    bool IsSatisfied(Type dependency) => initCompleteServiceTypes.Any(dependency.IsAssignableFrom);

    /// <summary>Registers the service under its class, base classes and contracts. If two services share one, the later is found.</summary>
    void RegisterService(IService service)
    {
        var type = service.GetType();
        if (!serviceLookup.TryAdd(type, service))
            throw new InvalidOperationException($"Attempt to register same service type twice: {type.FullName}");
        for (var above = type.BaseType; above != null && above != typeof(object) && above != typeof(EngineObject); above = above.BaseType)
            serviceLookup[above] = service;
        foreach (var contract in type.GetInterfaces())
            if (contract != typeof(IService) && contract != typeof(IServiceAsync) && contract != typeof(IServiceRoutine))
                serviceLookup[contract] = service;
    }

    void CallServiceInitEssentials(IService service, InitServiceData record)
    {
        VerboseLog($"ServiceProvider@ Initialising service: {service.GetType().Name}");
        OnServiceInitEssentialsStart?.Invoke(service);
        try
        {
            var work = RunningWork(service, static s => s.InitEssentials(), static s => s.InitEssentials(), static s => s.InitEssentials());
            if (work is not null)
            {
                essentialsLoadingServices.AddService(service, record, work);
                return;
            }
            CompleteEssentials(service);
            OnServiceInitEssentialsComplete?.Invoke(service, 0);
        }
        catch (Exception error)
        {
            EngineLog.Error($"ServiceProvider@ Error on InitEssentials of service {service.GetType().Name}: {error}");
            throw;
        }
    }

    void CompleteEssentials(IService service)
    {
        initialisedServices.Add(service);
        if (serviceInitialisedCallbacks.TryGetValue(service.GetType(), out var callbacks))
            for (int i = 0; i < callbacks.Count; i++) callbacks[i]();
        initCompleteServices.Add(service);
        initCompleteServiceTypes.Add(service.GetType());
    }

    async Task InitServiceFinals()
    {
        foreach (var service in services)
        {
            OnServiceInitFinalStart?.Invoke(service);
            try
            {
                if (RunningWork(service, static s => s.InitFinal(), static s => s.InitFinal(), static s => s.InitFinal()) is { } work)
                    finalLoadingServices.AddService(service, null, work);
                else OnServiceInitFinalComplete?.Invoke(service, 0);
            }
            catch (Exception error)
            {
                EngineLog.Error($"ServiceProvider@ Error on InitFinal of service {service.GetType().Name}: {error}");
                throw;
            }
        }
        await finalLoadingServices.WaitUntilAllComplete();
    }

    /// <summary>Starts a phase according to the service's contract; null if it finished synchronously.</summary>
    static Task? RunningWork(IService service, Func<IServiceAsync, Task> async,
        Func<IServiceRoutine, System.Collections.IEnumerator> routine, Action<IServiceStandard> standard)
    {
        switch (service)
        {
            case IServiceAsync asynchronous: return async(asynchronous);
            case IServiceRoutine stepped: return AwaitRoutine(routine(stepped));
            case IServiceStandard plain: standard(plain); return null;
            default: return null;
        }
    }

    /// <summary>Completes when the coroutine ends, or fails with its exception.</summary>
    static async Task AwaitRoutine(System.Collections.IEnumerator routine)
    {
        var running = GlobalRoutine.StartGlobalRoutine(routine);
        await Wait.While(() => running.IsRunning);
        if (running.Failure != null) System.Runtime.ExceptionServices.ExceptionDispatchInfo.Throw(running.Failure);
    }
}
