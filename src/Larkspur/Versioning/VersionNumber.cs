using System.Reflection;
using Engine;

namespace Larkspur.Versioning;

/// <summary>The framework's own version.</summary>
public static class VersionNumber
{
    public const string Version_Major = "1", Version_Minor = "1";

    /// <summary>The commit that it was built from, if known.</summary>
    public static readonly string SSH_ID =
        typeof(VersionNumber).Assembly.GetCustomAttribute<AssemblyInformationalVersionAttribute>()?.InformationalVersion.Split('+')
            is [_, var commit]
            ? commit
            : "";

    public static string BuildDate => CurrentBundleVersion.BuildDate;
}

/// <summary>The program's version and build time, set by the build.</summary>
public static class CurrentBundleVersion
{
    public static readonly string Version = Stamp("AppVersion");

    /// <summary>"yyyy-MM-dd HH:mm", in UTC.</summary>
    public static readonly string BuildDate = Stamp("BuildDate");

#if DEBUG
    public static readonly bool IsDebugBuild = true;
#else
    public static readonly bool IsDebugBuild = false;
#endif

    static string Stamp(string key) =>
        typeof(CurrentBundleVersion).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().First(stamp => stamp.Key == key).Value!;
}

/// <summary>Shows the framework's version on the label of its object.</summary>
public sealed class VersionNumber_Display : Component
{
    protected override void Start()
    {
        if (GetComponent<Label>() is { } label)
            label.Text = $"v{VersionNumber.Version_Major}.{VersionNumber.Version_Minor}\n{VersionNumber.SSH_ID}";
    }
}
