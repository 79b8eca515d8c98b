using System.Globalization;
using Larkspur.Analytics;
using Larkspur.Logging;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Newtonsoft.Json.Linq;
using Veyra.Core;

namespace Veyra.Analytics;

/// <summary>
/// Notes what happens in the game, a line for each event, in a file on this device. Nothing is sent anywhere. Whoever notes something
/// keeps names, device ids and tokens out of it.
/// </summary>
public static class AnalyticsManager
{
    const string UserIdKey = "_AnalyticsUserId";

    static readonly JsonSerializer serializer = new() { Converters = { new StringEnumConverter() } };
    static readonly Dictionary<string, string?> userProperties = [];
    static AnalyticsFile? file;

    /// <summary>A random id of this installation, which has nothing to do with the one by which it logs in.</summary>
    public static string UserId
    {
        get
        {
            if (!Preferences.Has(UserIdKey)) Preferences.SetText(UserIdKey, Guid.NewGuid().ToString("N"));
            return Preferences.GetText(UserIdKey);
        }
    }

    /// <summary>The tests that the player takes part in. Every event names them.</summary>
    public static IReadOnlyList<string> SplitTestNames { get; set; } = [];

    public static string FilePath => Path.Combine(AppFolders.Data, "analytics.jsonl");

    /// <summary>Notes something that holds for the player from now on.</summary>
    public static void SetUserProperty(string _name, string? _value)
    {
        if (userProperties.TryGetValue(_name, out string? known) && known == _value) return;
        userProperties[_name] = _value;
        LogEvent("userProperty", new { name = _name, value = _value });
    }

    /// <summary>Notes what ties the lines of this installation to an account.</summary>
    public static void SetAttributionParameter(string _key, string _value) => LogEvent("attribution", new { key = _key, value = _value });

    /// <summary>
    /// Notes a fault that the game has survived. Only the first line of its message is kept: the rest may quote saved data.
    /// </summary>
    public static void ReportException(Exception _error)
    {
        if (VeyraServerSettings.SettingsLoaded && !VeyraServerSettings.Settings.ErrorReportingEnabled) return;
        string message = LogSecrets.Hide(_error.Message.Split('\n')[0]);
        LogEvent("crashReport", new { type = _error.GetType().Name, message, place = _error.TargetSite?.DeclaringType?.Name });
    }

    /// <param name="_fields">Objects whose members say more. They are read on another thread, so nobody changes them any more.</param>
    public static void LogEvent(string _name, params object?[] _fields)
    {
        var (time, splitTests) = (Clock.UtcNow, SplitTestNames);
        (file ??= new(FilePath)).Append(() => Describe(_name, time, splitTests, _fields));
        if (AnalyticsOverrides.Instance is { logSuccessfulAnalyticsEvents: true }) Log.Trace(nameof(AnalyticsManager), $"Noted {_name}");
    }

    // The first event of each kind takes the JSON library as long as half a frame.
    static string Describe(string name, DateTime time, IReadOnlyList<string> splitTests, object?[] parts)
    {
        var fields = new JObject();
        foreach (object part in parts.OfType<object>()) fields.Merge(JObject.FromObject(part, serializer));
        var line = new JObject
        {
            ["time"] = time.ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'", CultureInfo.InvariantCulture),
            ["name"] = name,
            ["fields"] = fields,
        };
        if (splitTests.Count > 0) line["splitTests"] = new JArray(splitTests);
        return line.ToString(Formatting.None);
    }

    /// <summary>Writes what still waits, on this thread.</summary>
    internal static void Flush() => file?.WriteWaitingLines();

    [ProgramLoad]
    static void Reset()
    {
        (file, SplitTestNames) = (null, []);
        userProperties.Clear();
    }
}
