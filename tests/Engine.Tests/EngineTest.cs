using System.Reflection;

namespace Engine.Tests;

/// <summary>Starts each test with a fresh engine, and captures its log.</summary>
public abstract class EngineTest : IDisposable
{
    protected readonly List<LogLine> Log = [];
    readonly SynchronizationContext? runner = SynchronizationContext.Current;

    /// <param name="layers">Assemblies of the layers above the engine that the test needs.</param>
    protected EngineTest(params Assembly[] layers)
    {
        TypeCatalogue.Load([.. layers.Union([typeof(EngineTest).Assembly, GetType().Assembly])]);
        EngineLog.WritesToTerminal = false;
        EngineLog.Written += Log.Add;
        GameLoop.Restart();
    }

    protected static void Step(int frames = 1, float seconds = 0.25f)
    {
        for (int i = 0; i < frames; i++) GameLoop.Step(seconds);
    }

    /// <summary>Runs frames until a condition holds that depends on real time: another thread, a file or a server.</summary>
    /// <param name="seconds">The length of each frame in game time.</param>
    protected internal static void StepUntilReal(Func<bool> condition, float seconds = 0.001f)
    {
        bool Look()
        {
            if (condition()) return true;
            Step(seconds: seconds);
            return false;
        }
        Assert.True(SpinWait.SpinUntil(Look, TimeSpan.FromMinutes(2)), "It didn't happen in two minutes.");
    }

    public virtual void Dispose()
    {
        GameLoop.Close();
        EngineLog.Written -= Log.Add;
        SynchronizationContext.SetSynchronizationContext(runner);   // the test runner continues in its own context
        GC.SuppressFinalize(this);
    }
}
