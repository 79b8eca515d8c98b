using System.Globalization;

namespace Larkspur.Server;

/// <summary>A version a.b.c as the number a × 10000 + b × 100 + c. Comparisons use only that number.</summary>
public struct Version : IEquatable<Version>, IComparable, IComparable<Version>
{
    const uint MajorScale = 10000, MinorScale = 100;

    public static readonly Version Max = new(uint.MaxValue, true), Min = new(0, true);

    public Version(string _versionString)
    {
        if (string.IsNullOrWhiteSpace(_versionString)) throw new ArgumentNullException(nameof(_versionString));
        string[] parts = _versionString.Trim().Split('.');
        if (parts.Length > 3)
            throw new InvalidOperationException("Version string cannot be longer then 3 levels deep, given string: " + _versionString);
        VersionString = _versionString;
        VersionNumber = unchecked(Part(0) * MajorScale + Part(1) * MinorScale + Part(2));

        uint Part(int index) => index < parts.Length ? uint.Parse(parts[index], CultureInfo.InvariantCulture) : 0;
    }

    /// <param name="_scale">Whether the number is only the first of three parts, not the whole version.</param>
    public Version(uint _number, bool _scale)
    {
        VersionNumber = _scale ? unchecked(_number * MajorScale) : _number;
        VersionString = _scale ? null : _number.ToString(CultureInfo.InvariantCulture);
    }

    public uint VersionNumber { get; }

    /// <summary>The text that the version was parsed from.</summary>
    public string? VersionString { get; private set; }

    public static bool operator ==(Version _a, Version _b) => _a.VersionNumber == _b.VersionNumber;
    public static bool operator !=(Version _a, Version _b) => _a.VersionNumber != _b.VersionNumber;
    public static bool operator <(Version _a, Version _b) => _a.VersionNumber < _b.VersionNumber;
    public static bool operator >(Version _a, Version _b) => _a.VersionNumber > _b.VersionNumber;
    public static bool operator <=(Version _a, Version _b) => _a.VersionNumber <= _b.VersionNumber;
    public static bool operator >=(Version _a, Version _b) => _a.VersionNumber >= _b.VersionNumber;

    public readonly bool Equals(Version other) => this == other;

    public readonly override bool Equals(object? obj) => obj is Version other && this == other;

    public readonly override int GetHashCode() => unchecked((int)VersionNumber);

    public readonly int CompareTo(Version other) => VersionNumber.CompareTo(other.VersionNumber);

    public readonly int CompareTo(object? obj) => obj switch
    {
        null => 1,
        Version other => CompareTo(other),
        _ => throw new InvalidOperationException("Attempt to compare to object that is not Version"),
    };

    public override string ToString() => VersionString ??= (VersionNumber / MajorScale).ToString(CultureInfo.InvariantCulture);
}

/// <summary>A range of versions: "2.0" means 2.0 and later, "2.0-2.9.9" has an upper limit.</summary>
public readonly record struct VersionRange
{
    public VersionRange(string _versionString)
    {
        if (string.IsNullOrWhiteSpace(_versionString)) throw new ArgumentNullException(nameof(_versionString));
        string[] ends = _versionString.Split('-');
        (MinVersion, MaxVersion) = (new(ends[0]), ends.Length > 1 ? new(ends[1]) : Version.Max);
        if (MinVersion > MaxVersion)
            throw new InvalidOperationException($"Min version '{MinVersion}' cannot be greater then max version '{MaxVersion}'");
        if (ends.Length > 2) throw new FormatException($"Invalid version range format: {_versionString}");
    }

    public Version MinVersion { get; }
    public Version MaxVersion { get; }

    public bool IsSupported(Version _version, bool _maxVersionInclusive) =>
        _version >= MinVersion && (_maxVersionInclusive ? _version <= MaxVersion : _version < MaxVersion);
}
