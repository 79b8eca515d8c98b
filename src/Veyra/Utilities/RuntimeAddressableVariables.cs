using System.Globalization;
using Larkspur.Versioning;

namespace Veyra.Utilities;

/// <summary>
/// Settles which build of the content this run uses. The number lies beside the content, in a file for players and one for
/// developers; the device remembers the last.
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

    /// <summary>The content build in force.</summary>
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

    /// <summary>The address under which the content of an endpoint lies, with the places for version and build.</summary>
    public static string ContentAddress(string endpoint) => $"{endpoint.TrimEnd('/')}/{VersionPlaceholder}{BuildPlaceholder}";

    /// <summary>Makes this device use the developers' content from now on.</summary>
    public static void FlagAsDeveloper() => IsDeveloper = true;

    public static void ResetBuildVersionToDefault() => BuildVersion = LastAssetsVersion = DefaultBuildVersion;

    [ProgramLoad]
    static void Init() => BuildVersion = DefaultBuildVersion;

    /// <summary>Settles <see cref="BuildVersion"/>: never less than the program's own build, also without a network.</summary>
    public static async Task InitRuntimeVariables()
    {
        if (BaseAddressableUrl == "") return;
        int latest = await FetchLatestAssetsVersion(CurrentBundleVersion.IsDebugBuild || IsDeveloper, fallbackOnFailure: true);
        if (latest >= 1) LastAssetsVersion = latest;
        BuildVersion = Math.Max(BuildVersion, LastAssetsVersion);
        LastAssetsVersion = BuildVersion;
    }

    /// <returns>The number in the version file; 0 when it can't be read, which the log tells.</returns>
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
/// <param name="isMissing">There is no such file, so another may serve.</param>
sealed class ContentVersionException(string message, bool isMissing) : Exception(message)
{
    public bool IsMissing { get; } = isMissing;
}
