using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The memory in which pixels lie, outside the collector's.</summary>
static partial class NativeHeap
{
    /// <summary>
    /// The C library of Linux keeps what was freed for later use, a pool for each thread that has drawn. This hands it back.
    /// </summary>
    public static void Trim()
    {
        if (!OperatingSystem.IsLinux()) return;
        try { _ = MallocTrim(0); }
        catch (Exception error) when (error is EntryPointNotFoundException or DllNotFoundException) { }     // another C library
    }

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int MallocTrim(nuint keep);
}
