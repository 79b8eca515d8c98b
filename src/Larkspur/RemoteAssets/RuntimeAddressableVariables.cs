using Larkspur.Versioning;

namespace Larkspur.RemoteAssets;

/// <summary>What content addresses name in their placeholders.</summary>
public static class RuntimeAddressableVariables
{
    /// <summary>The program's version: the first folder below the content endpoint.</summary>
    public static string Version => CurrentBundleVersion.Version;
}
