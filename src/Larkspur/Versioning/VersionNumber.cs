using System.Reflection;

namespace Larkspur.Versioning;

/// <summary>The framework's own version.</summary>
public static class VersionNumber
{
    public const string Version_Major = "1", Version_Minor = "1";

    /// <summary>The source's commit, where the build knew it.</summary>
    public static readonly string SSH_ID =
        typeof(VersionNumber).Assembly.GetCustomAttribute<AssemblyInformationalVersionAttribute>()?.InformationalVersion.Split('+') is [_, var commit] ? commit : "";

    public static string BuildDate => CurrentBundleVersion.BuildDate;
}
