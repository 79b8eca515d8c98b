using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>The memory in which pixels lie, outside the collector's.</summary>
static partial class NativeHeap
{
    /// <summary>
    /// The drawing library keeps every shadow and blur that it has drawn, up to 128 MB, though each is drawn once. The C library of Linux
    /// keeps what was freed for later use, a pool for each thread that has drawn. This hands both back.
    /// </summary>
    public static void Trim()
    {
        SKGraphics.PurgeResourceCache();
        WithLinuxLibrary(static () => MallocTrim(0));
    }

    /// <summary>Also frees pixels that only the collector knows to be unused. It runs beside the game, and may take a second.</summary>
    public static void CollectAndTrim()
    {
        long before = GC.GetGCMemoryInfo().Index;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        SpinWait.SpinUntil(() => LatestFullCollection > before, TimeSpan.FromSeconds(1));
        GC.WaitForPendingFinalizers();
        Trim();
    }

    static long LatestFullCollection =>
        Math.Max(GC.GetGCMemoryInfo(GCKind.Background).Index, GC.GetGCMemoryInfo(GCKind.FullBlocking).Index);

    /// <summary>
    /// Left alone, that C library soon keeps large pictures among its small things, where each leaves a hole, and does so in a pool for
    /// every thread. It counts for threads that begin later.
    /// </summary>
    public static void KeepCompact()
    {
        const int trimThreshold = -1, mapThreshold = -3, mostPools = -8, large = 4 << 20;
        WithLinuxLibrary(() => SetOption(mapThreshold, large) + SetOption(trimThreshold, 2 * large) + SetOption(mostPools, 2));
    }

    static void WithLinuxLibrary(Func<int> call)
    {
        if (!OperatingSystem.IsLinux()) return;
        try { call(); }
        catch (Exception error) when (error is EntryPointNotFoundException or DllNotFoundException) { }     // another C library
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int MallocTrim(nuint keep);
}
