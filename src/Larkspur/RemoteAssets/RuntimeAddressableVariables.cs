using Larkspur.Versioning;

namespace Larkspur.RemoteAssets;

/// <summary>Values for the placeholders in content addresses.</summary>
public static class RuntimeAddressableVariables
{
    /// <summary>The program's version: the first folder below the content endpoint.</summary>
    public static string Version => CurrentBundleVersion.Version;
}
