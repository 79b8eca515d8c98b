using System.Reflection;
using Engine;

namespace Larkspur.Environment;

/// <summary>A set of platforms, authored and stored as a mask with one bit each.</summary>
public struct PlatformFlags : IEquatable<PlatformFlags>
{
    public int mask;

    public PlatformFlags(PlatformId _platform) => mask = RuntimeCache.GetPlatformMask(_platform);

    public PlatformFlags(int _mask) => mask = _mask;

    public PlatformFlags(params IEnumerable<PlatformId> _platforms) => AssignPlatforms(_platforms);

    public void AssignPlatforms(params IEnumerable<PlatformId> _platforms)
    {
        mask = 0;
        foreach (var platform in _platforms) mask |= RuntimeCache.GetPlatformMask(platform);
    }

    /// <summary>False for a platform without a bit, whatever the mask.</summary>
    public readonly bool HasFlag(PlatformId _platform) => (mask & RuntimeCache.GetPlatformMask(_platform)) != 0;

    public readonly bool Equals(PlatformFlags _other) => mask == _other.mask;
    public override readonly bool Equals(object? _other) => _other is PlatformFlags flags && Equals(flags);
    public override readonly int GetHashCode() => mask.GetHashCode();

    public override readonly string ToString()
    {
        if (mask == 0) return "Empty";
        if ((mask & RuntimeCache.ALL_PLATFORMS_MASK) == RuntimeCache.ALL_PLATFORMS_MASK) return "Everything";
        var flags = this;
        return string.Join(" | ", RuntimeCache.VALUE_ORDER.Where(platform => flags.HasFlag(platform)));
    }

    public static implicit operator PlatformFlags(PlatformId _platform) => new(_platform);
    public static implicit operator PlatformFlags(int _mask) => new(_mask);
    public static implicit operator int(PlatformFlags _flags) => _flags.mask;
    public static bool operator ==(PlatformFlags _a, PlatformFlags _b) => _a.mask == _b.mask;
    public static bool operator !=(PlatformFlags _a, PlatformFlags _b) => _a.mask != _b.mask;
    public static PlatformFlags operator |(PlatformFlags _a, PlatformFlags _b) => new(_a.mask | _b.mask);
    public static PlatformFlags operator &(PlatformFlags _a, PlatformFlags _b) => new(_a.mask & _b.mask);
    public static PlatformFlags operator ^(PlatformFlags _a, PlatformFlags _b) => new(_a.mask ^ _b.mask);

    /// <summary>Maps each platform to its bit in a mask.</summary>
    internal static class RuntimeCache
    {
        const int MAXIMUM_PLATFORM_ENTRIES = 32;

        static readonly Dictionary<PlatformId, int> MASK_LOOKUP = [];

        /// <summary>The platforms that have a bit, in bit order.</summary>
        public static readonly PlatformId[] VALUE_ORDER;

        public static readonly int ALL_PLATFORMS_MASK;

        static RuntimeCache()
        {
            var eligible = Enum.GetValues<PlatformId>().Distinct()
                .Where(platform => typeof(PlatformId).GetField(platform.ToString())!.GetCustomAttribute<ObsoleteAttribute>() is null)
                .ToArray();
            VALUE_ORDER = [.. eligible.Take(MAXIMUM_PLATFORM_ENTRIES)];
            for (int i = 0; i < VALUE_ORDER.Length; i++) ALL_PLATFORMS_MASK |= MASK_LOOKUP[VALUE_ORDER[i]] = 1 << i;
            foreach (var platform in eligible.Skip(MAXIMUM_PLATFORM_ENTRIES))
                EngineLog.Warning($"PlatformFlags can't include {platform}: a mask holds {MAXIMUM_PLATFORM_ENTRIES} platforms at the most");
        }

        public static int GetPlatformMask(PlatformId platform) => MASK_LOOKUP.GetValueOrDefault(platform);

        /// <summary>The platform that the game is running on.</summary>
        public static PlatformId Current =>
            OperatingSystem.IsWindows() ? PlatformId.Windows : OperatingSystem.IsMacOS() ? PlatformId.MacOS : PlatformId.Linux;
    }
}

/// <summary>Stored masks depend on the order: add new platforms at the end, and mark retired ones obsolete.</summary>
public enum PlatformId { Windows, MacOS, Linux, IPhone, Android }
