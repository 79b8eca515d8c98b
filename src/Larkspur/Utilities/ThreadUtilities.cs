using Engine;

namespace Larkspur.Utilities;

/// <summary>Tells whether code runs on the engine's main thread. Board code on worker threads fires no events.</summary>
public static class ThreadUtilities
{
    static Thread? engineMainThread;

    /// <summary>False on every thread until the first scene has loaded.</summary>
    public static bool IsEngineMainThread => Thread.CurrentThread == engineMainThread;

    [ProgramLoad]
    static void Forget() => engineMainThread = null;

    [ProgramLoad(ProgramLoadStage.AfterFirstScene)]
    static void RecordEngineMainThread() => engineMainThread = Thread.CurrentThread;
}
