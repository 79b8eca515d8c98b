using BenchmarkDotNet.Attributes;
using Larkspur.GameFramework;

namespace Bench;

/// <summary>Looking up a service, compared with reading a static field.</summary>
[MemoryDiagnoser]
public class ServiceBenchmarks
{
    public sealed class Known : IService
    {
        public int Calls;
    }

    static Known? field;

    [GlobalSetup]
    public void Start()
    {
        TypeCatalogue.Load(typeof(ServiceProvider).Assembly);
        EngineLog.WritesToTerminal = false;
        GameLoop.Restart();
        var provider = new ServiceProvider([typeof(Known)], includeTestServices: false, injectStaticDependencies: false);
        provider.InitServicesAsync().Forget();
        field = Service.Get<Known>();
    }

    [Benchmark(Baseline = true)]
    public int StaticField() => field!.Calls++;

    [Benchmark]
    public int Get() => Service.Get<Known>().Calls++;
}
