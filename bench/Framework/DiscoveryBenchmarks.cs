using BenchmarkDotNet.Attributes;
using Larkspur.GameFramework;

namespace Bench;

/// <summary>One-off work at every start: finding the services and the functions that build the root state machine.</summary>
[MemoryDiagnoser]
public class DiscoveryBenchmarks
{
    readonly GameSettings settings = SettingsAsset.Create<GameSettings>();

    [GlobalSetup]
    public void Load() => TypeCatalogue.Load(typeof(ServiceProvider).Assembly, typeof(Veyra.Events.GoalCompletedEvent).Assembly);

    [Benchmark]
    public object Services() => new ServiceTypeSearcher(settings).FindServiceTypes(includeTestServices: false);

    [Benchmark]
    public object StateMachineBuilders() =>
        GameFrameworkBootstrapper.ConstructFSM(settings, new ServiceProvider(settings, injectStaticDependencies: false));
}
