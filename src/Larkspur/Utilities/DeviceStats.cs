using Engine;

namespace Larkspur.Utilities;

public static class DeviceStats
{
    /// <summary>Less than 1536 MB; pictures are then rendered at a smaller size.</summary>
    public static bool LowMemory => Device.MemoryMegabytes / 1024f < 1.5f;
}
