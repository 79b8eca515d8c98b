using System.Globalization;
using Larkspur.Versioning;

namespace Veyra.Utilities;

/// <summary>
/// Determines which content build this run uses. The number is stored beside the content, in one file for players and one for developers;
/// the device remembers the last number.
/// </summary>
public static class RuntimeAddressableVariables
{
    /// <summary>The content build that this version of the program was made with.</summary>
    const int DefaultBuildVersion = 179;

    const string ReleaseVersionFile = "latest.txt", DeveloperVersionFile = "latest-dev.txt";
    const string VersionPlaceholder = "{Larkspur.RemoteAssets.RuntimeAddressableVariables.Version}";
    const string BuildPlaceholder = "/{Veyra.Utilities.RuntimeAddressableVariables.BuildVersionStr}";

    /// <summary>Where the content is: a local folder, or a web address with a folder for each program version and build.</summary>
    static string BaseAddressableUrl => ContentCatalogue.Base;

    /// <summary>The content build in use.</summary>
    public static int BuildVersion { get; set; } = DefaultBuildVersion;

    public static string BuildVersionStr => BuildVersion.ToString(CultureInfo.InvariantCulture);

    /// <summary>The folder of the version files. A local folder serves every version and build.</summary>
    static string AddressableUrl =>
        BaseAddressableUrl.Replace(BuildPlaceholder, "").Replace(VersionPlaceholder, CurrentBundleVersion.Version);

    static bool IsDeveloper
    {
        get => Preferences.GetInt("_isDeveloper") == 1;
        set => Store("_isDeveloper", value ? 1 : 0);
    }

    static int LastAssetsVersion
    {
        get => Preferences.GetInt("_lastAssetsVersion");
        set => Store("_lastAssetsVersion", value);
    }

    /// <summary>The address of an endpoint's content, with placeholders for version and build.</summary>
    public static string ContentAddress(string endpoint) => $"{endpoint.TrimEnd('/')}/{VersionPlaceholder}{BuildPlaceholder}";

    /// <summary>Makes this device use the developers' content from now on.</summary>
    public static void FlagAsDeveloper() => IsDeveloper = true;

    public static void ResetBuildVersionToDefault() => BuildVersion = LastAssetsVersion = DefaultBuildVersion;

    [ProgramLoad]
    static void Init() => BuildVersion = DefaultBuildVersion;

    /// <summary>Sets <see cref="BuildVersion"/>: never lower than the program's own build, even without a network.</summary>
    public static async Task InitRuntimeVariables()
    {
        if (BaseAddressableUrl == "") return;
        int latest = await FetchLatestAssetsVersion(CurrentBundleVersion.IsDebugBuild || IsDeveloper, fallbackOnFailure: true);
        if (latest >= 1) LastAssetsVersion = latest;
        BuildVersion = Math.Max(BuildVersion, LastAssetsVersion);
        LastAssetsVersion = BuildVersion;
    }

    /// <returns>The number in the version file; 0 if it can't be read, which is logged.</returns>
    static async Task<int> FetchLatestAssetsVersion(bool useDev, bool fallbackOnFailure)
    {
        string address = $"{AddressableUrl}/{(useDev ? DeveloperVersionFile : ReleaseVersionFile)}";
        try { return await DownloadAddressableVersion(address); }
        catch (ContentVersionException error) when (error.IsMissing && fallbackOnFailure)
        {
            return await FetchLatestAssetsVersion(!useDev, fallbackOnFailure: false);
        }
        catch (Exception error)
        {
            EngineLog.Error($"The content version could not be read from {address}: {error.Message}");
            return 0;
        }
    }

    static async Task<int> DownloadAddressableVersion(string url)
    {
        string text = url.Contains("://") ? await Fetch(url) : Read(url);
        return int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int version) ? version
            : throw new ContentVersionException($"\"{text.Trim()}\" is no build number", isMissing: false);
    }

    static async Task<string> Fetch(string url)
    {
        var answer = WebRequest.Get(url).Send();
        await Wait.Until(() => answer.IsDone);
        return answer.Succeeded ? answer.Text : throw new ContentVersionException(answer.Error, isMissing: answer.Status == 404);
    }

    static string Read(string path) =>
        File.Exists(path) ? File.ReadAllText(path) : throw new ContentVersionException("There is no such file", isMissing: true);

    static void Store(string key, int value)
    {
        Preferences.SetInt(key, value);
        Preferences.Save();
    }
}

/// <summary>A version file of the content that can't be read.</summary>
/// <param name="isMissing">Whether there is no such file, so that another may be used.</param>
sealed class ContentVersionException(string message, bool isMissing) : Exception(message)
{
    public bool IsMissing { get; } = isMissing;
}
