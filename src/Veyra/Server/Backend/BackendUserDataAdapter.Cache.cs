using Larkspur.GameFramework;
using Larkspur.Utilities;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

// What the server is known to hold, so that what hasn't changed needn't be saved, and what has can be reported.
public sealed partial class BackendUserDataAdapter
{
    /// <summary>Characters of all lines of a report together.</summary>
    const int MaxReportLength = 800;

    /// <summary>The values are shared with whoever loaded or saved them.</summary>
    readonly Dictionary<(UserDataStorageType Type, string Key), JToken> dataCache = [];

    public void ClearDataCache() => dataCache.Clear();

    public JToken? GetCachedData(UserDataStorageType _type, string _key) => dataCache.GetValueOrDefault((_type, _key));

    /// <param name="_ignoredKey">A member that isn't compared.</param>
    /// <returns>Whether the value differs from the one last loaded or saved.</returns>
    public bool CheckDataCache(UserDataStorageType _type, string _key, JToken _token, string? _ignoredKey) =>
        !dataCache.TryGetValue((_type, _key), out var known)
        || !ReferenceEquals(known, _token) && !JsonHelper.BetterDeepEquals(known, _token, _ignoredKey);

    public void UpdateDataCache(UserDataStorageType _type, string _key, JToken _token, string _changeReason, bool _pushDataChangedEvent)
    {
        var logging = BackendServerAdapter.Logging;
        bool reports = _pushDataChangedEvent && logging is { DataUploadDevOnly: false, DataUploadLogsEnabled: true };
        if (reports && dataCache.TryGetValue((_type, _key), out var old) && !JToken.DeepEquals(old, _token))
        {
            var changes = logging.DataUploadDiff
                ? Shortened(JsonHelper.CompressDiff(JsonHelper.FindDiff(_token, old, logging.DataUploadMaxDiffStringLength)))
                : _token;
            var report = new Dictionary<string, object?>
            {
                ["ChangeReason"] = _changeReason,
                ["ChangedKey"] = _key,
                ["ChangedStorageType"] = _type,
                ["Changes"] = changes,
            };
            string eventName = "Data_Changed_" + string.Concat(_key.Where(char.IsAsciiLetterOrDigit));
            Service.Get<IServerService>().WriteTelemetryEvent(report, eventName, "DataChange");
        }
        dataCache[(_type, _key)] = _token;
    }

    internal static JArray Shortened(JArray _lines)
    {
        var kept = new JArray();
        int room = MaxReportLength;
        foreach (string line in _lines.Select(token => token.ToString()))
        {
            if (room < 0) break;
            kept.Add(line.Length <= room ? line : $"{line[..room]}... Truncated (Length: {line.Length})");
            room -= line.Length;
        }
        return kept;
    }
}
