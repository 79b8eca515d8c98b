using Engine;

namespace Larkspur.Utilities;

/// <summary>Tells whether code runs on the engine's main thread. Board code on worker threads fires no events.</summary>
public static class ThreadUtilities
{
    [ThreadStatic] static bool isRecorded;

    /// <summary>False on every thread until the first scene has loaded.</summary>
    public static bool IsEngineMainThread => isRecorded;

    [ProgramLoad(ProgramLoadStage.AfterFirstScene)]
    static void RecordEngineMainThread() => isRecorded = true;
}
