using Larkspur.GameFramework;
using Larkspur.Utilities;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

// A cache of what the server has stored, so that unchanged data needn't be saved, and changes can be reported.
public sealed partial class BackendUserDataAdapter
{
    /// <summary>The maximum for all lines of a report together, in characters.</summary>
    const int MaxReportLength = 800;

    /// <summary>The values are shared with whoever loaded or saved them.</summary>
    readonly Dictionary<(UserDataStorageType Type, string Key), JToken> dataCache = [];

    public void ClearDataCache() => dataCache.Clear();

    public JToken? GetCachedData(UserDataStorageType type, string key) => dataCache.GetValueOrDefault((type, key));

    /// <param name="ignoredKey">A member to leave out of the comparison.</param>
    /// <returns>Whether the value differs from the one last loaded or saved.</returns>
    public bool CheckDataCache(UserDataStorageType type, string key, JToken token, string? ignoredKey) =>
        !dataCache.TryGetValue((type, key), out var known)
        || !ReferenceEquals(known, token) && !JsonHelper.BetterDeepEquals(known, token, ignoredKey);

    public void UpdateDataCache(UserDataStorageType type, string key, JToken token, string changeReason, bool pushDataChangedEvent)
    {
        var logging = BackendServerAdapter.Logging;
        bool reports = pushDataChangedEvent && logging is { DataUploadDevOnly: false, DataUploadLogsEnabled: true };
        if (reports && dataCache.TryGetValue((type, key), out var old) && !JToken.DeepEquals(old, token))
        {
            var changes = logging.DataUploadDiff
                ? Shortened(JsonHelper.CompressDiff(JsonHelper.FindDiff(token, old, logging.DataUploadMaxDiffStringLength)))
                : token;
            var report = new Dictionary<string, object?>
            {
                ["ChangeReason"] = changeReason,
                ["ChangedKey"] = key,
                ["ChangedStorageType"] = type,
                ["Changes"] = changes,
            };
            string eventName = "Data_Changed_" + string.Concat(key.Where(char.IsAsciiLetterOrDigit));
            Service.Get<IServerService>().WriteTelemetryEvent(report, eventName, "DataChange");
        }
        dataCache[(type, key)] = token;
    }

    internal static JArray Shortened(JArray lines)
    {
        var kept = new JArray();
        int room = MaxReportLength;
        foreach (string line in lines.Select(token => token.ToString()))
        {
            if (room < 0) break;
            kept.Add(line.Length <= room ? line : $"{line[..room]}... Truncated (Length: {line.Length})");
            room -= line.Length;
        }
        return kept;
    }
}
