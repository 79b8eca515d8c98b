using Engine;

namespace Larkspur.Utilities;

public static class DeviceStats
{
    /// <summary>Below 1536 megabytes; pictures are then rendered smaller.</summary>
    public static bool LowMemory => Device.MemoryMegabytes / 1024f < 1.5f;
}
