using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>The native memory that holds pixels, outside the GC heap.</summary>
static partial class NativeHeap
{
    /// <summary>
    /// The drawing library caches every shadow and blur it has drawn, up to 128 MB, though each is drawn only once. Linux's C library
    /// keeps freed memory for reuse, in a pool for each thread that has drawn. This returns both to the system.
    /// </summary>
    public static void Trim()
    {
        SKGraphics.PurgeResourceCache();
        WithLinuxLibrary(static () => MallocTrim(0));
    }

    /// <summary>Also frees pixels that only the GC knows to be unused. Runs alongside the game, and may take a second.</summary>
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
    /// By default, that C library soon places large pictures among small allocations, which fragments the heap, and does so in a pool for
    /// every thread. Call this early, as threads that already have a pool keep it.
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
