using System.Reflection;

namespace Larkspur.Versioning;

/// <summary>The program's version and the time of its build, stamped in by the build.</summary>
public static class CurrentBundleVersion
{
    public static readonly string Version = Stamp("AppVersion");

    /// <summary>"yyyy-MM-dd HH:mm", in UTC.</summary>
    public static readonly string BuildDate = Stamp("BuildDate");

    static string Stamp(string key) =>
        typeof(CurrentBundleVersion).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().First(stamp => stamp.Key == key).Value!;
}
