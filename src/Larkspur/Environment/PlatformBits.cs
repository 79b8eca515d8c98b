using System.Reflection;
using Engine;

namespace Larkspur.Environment;

/// <summary>Which platform has which bit of a mask.</summary>
static class PlatformBits
{
    const int MaximumPlatforms = 32;

    static readonly Dictionary<PlatformId, int> bits = [];

    /// <summary>The platforms that have a bit, in its order.</summary>
    public static readonly PlatformId[] Order;

    public static readonly int All;

    static PlatformBits()
    {
        var eligible = Enum.GetValues<PlatformId>().Distinct()
            .Where(platform => typeof(PlatformId).GetField(platform.ToString())!.GetCustomAttribute<ObsoleteAttribute>() is null).ToArray();
        Order = [.. eligible.Take(MaximumPlatforms)];
        for (int i = 0; i < Order.Length; i++) All |= bits[Order[i]] = 1 << i;
        foreach (var platform in eligible.Skip(MaximumPlatforms))
            EngineLog.Warning($"PlatformFlags can't include {platform}: a mask holds {MaximumPlatforms} platforms at the most");
    }

    public static int Of(PlatformId platform) => bits.GetValueOrDefault(platform);

    /// <summary>The platform that the game runs on now.</summary>
    public static PlatformId Current => OperatingSystem.IsWindows() ? PlatformId.Windows : OperatingSystem.IsMacOS() ? PlatformId.MacOS : PlatformId.Linux;
}
