using BenchmarkDotNet.Attributes;
using Larkspur.Events;
using Veyra.Events;

namespace Bench;

/// <summary>A typed event with ten listeners, compared with ten direct calls. Firing it must not allocate.</summary>
[MemoryDiagnoser]
public class EventBenchmarks
{
    sealed class Counter
    {
        public int Sum;
        public void Add(object sender, CurrencyReceivedEvent record) => Sum += record.Amount;
    }

    readonly Action<object, CurrencyReceivedEvent>[] listeners =
        [.. Enumerable.Range(0, 10).Select(_ => (Action<object, CurrencyReceivedEvent>)new Counter().Add)];

    [GlobalSetup]
    public void Listen()
    {
        foreach (var listener in listeners) EventManager.Listen(listener);
    }

    [Benchmark(Baseline = true)]
    public void TenPlainCalls()
    {
        var record = new CurrencyReceivedEvent { CurrencyCode = "CN", Amount = 1 };
        foreach (var listener in listeners) listener(this, record);
    }

    [Benchmark]
    public void FireToTenListeners() => EventManager.Fire(this, new CurrencyReceivedEvent { CurrencyCode = "CN", Amount = 1 });
}
