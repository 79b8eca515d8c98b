using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Bench;

/// <summary>This thread's CPU time, so that other load on the machine isn't counted; wall-clock time on systems other than Linux.</summary>
static partial class ThreadTime
{
    const int ThreadClock = 3;

    /// <summary>In nanoseconds.</summary>
    public static long Now => OperatingSystem.IsLinux() && GetTime(ThreadClock, out var time) == 0
        ? time.Seconds * 1_000_000_000 + time.Nanoseconds
        : (long)(Stopwatch.GetTimestamp() * (1e9 / Stopwatch.Frequency));

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int GetTime(int clock, out TimeSpec time);

    [StructLayout(LayoutKind.Sequential)]
    struct TimeSpec
    {
        public long Seconds, Nanoseconds;
    }
}
