using Engine.Tests;

namespace Larkspur.Tests;

/// <summary>Starts each test with a fresh engine and framework, as a new process would.</summary>
public abstract class LarkspurTest() : EngineTest(typeof(Larkspur.Events.EventManager).Assembly);
