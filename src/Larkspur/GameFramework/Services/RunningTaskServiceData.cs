using System.Diagnostics;
using Engine;

namespace Larkspur.GameFramework;

/// <summary>One running phase of a service's start-up.</summary>
/// <param name="initServiceData">The service's record in the first phase, null in the second.</param>
/// <param name="addIndex">Counts the tasks of its collection from 1.</param>
sealed class RunningTaskServiceData(Task initServiceTask, InitServiceData? initServiceData, int addIndex)
{
    public readonly Stopwatch StartStopwatch = Stopwatch.StartNew();
    public readonly Task InitServiceTask = initServiceTask;
    public readonly InitServiceData? InitServiceData = initServiceData;

    /// <summary>Seconds since the program started.</summary>
    public readonly double StartTime = Clock.RealTimeSinceStart;
    public readonly int AddIndex = addIndex;
}
