using System.Reflection;
using Engine;

namespace Larkspur.Environment;

public partial struct PlatformFlags
{
    /// <summary>Which platform has which bit of a mask.</summary>
    internal static class RuntimeCache
    {
        const int MAXIMUM_PLATFORM_ENTRIES = 32;

        static readonly Dictionary<PlatformId, int> MASK_LOOKUP = [];

        /// <summary>The platforms that have a bit, in its order.</summary>
        public static readonly PlatformId[] VALUE_ORDER;

        public static readonly int ALL_PLATFORMS_MASK;

        static RuntimeCache()
        {
            var eligible = Enum.GetValues<PlatformId>().Distinct()
                .Where(platform => typeof(PlatformId).GetField(platform.ToString())!.GetCustomAttribute<ObsoleteAttribute>() is null).ToArray();
            VALUE_ORDER = [.. eligible.Take(MAXIMUM_PLATFORM_ENTRIES)];
            for (int i = 0; i < VALUE_ORDER.Length; i++) ALL_PLATFORMS_MASK |= MASK_LOOKUP[VALUE_ORDER[i]] = 1 << i;
            foreach (var platform in eligible.Skip(MAXIMUM_PLATFORM_ENTRIES))
                EngineLog.Warning($"PlatformFlags can't include {platform}: a mask holds {MAXIMUM_PLATFORM_ENTRIES} platforms at the most");
        }

        public static int GetPlatformMask(PlatformId platform) => MASK_LOOKUP.GetValueOrDefault(platform);

        /// <summary>The platform that the game runs on now.</summary>
        public static PlatformId Current => OperatingSystem.IsWindows() ? PlatformId.Windows : OperatingSystem.IsMacOS() ? PlatformId.MacOS : PlatformId.Linux;
    }
}
