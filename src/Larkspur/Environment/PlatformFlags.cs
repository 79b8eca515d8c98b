namespace Larkspur.Environment;

/// <summary>A set of platforms, authored and stored as a mask with one bit each.</summary>
public partial struct PlatformFlags : IEquatable<PlatformFlags>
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
}
