using System.Globalization;
using Larkspur.Analytics;
using Larkspur.Logging;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Newtonsoft.Json.Linq;
using Veyra.Core;

namespace Veyra.Analytics;

/// <summary>
/// Logs what happens in the game to a file on this device, one line per event. Nothing is sent anywhere. Callers must leave out names,
/// device ids and tokens.
/// </summary>
public static class AnalyticsManager
{
    const string UserIdKey = "_AnalyticsUserId";

    static readonly JsonSerializer serializer = new() { Converters = { new StringEnumConverter() } };
    static readonly Dictionary<string, string?> userProperties = [];
    static AnalyticsFile? file;

    /// <summary>A random id for this installation, unrelated to the one that it logs in with.</summary>
    public static string UserId
    {
        get
        {
            if (!Preferences.Has(UserIdKey)) Preferences.SetText(UserIdKey, Guid.NewGuid().ToString("N"));
            return Preferences.GetText(UserIdKey);
        }
    }

    /// <summary>The split tests that the player takes part in. Every event lists them.</summary>
    public static IReadOnlyList<string> SplitTestNames { get; set; } = [];

    public static string FilePath => Path.Combine(AppFolders.Data, "analytics.jsonl");

    /// <summary>Logs something that applies to the player from now on.</summary>
    public static void SetUserProperty(string name, string? value)
    {
        if (userProperties.TryGetValue(name, out string? known) && known == value) return;
        userProperties[name] = value;
        LogEvent("userProperty", new { name, value });
    }

    /// <summary>Logs what links this installation's lines to an account.</summary>
    public static void SetAttributionParameter(string key, string value) => LogEvent("attribution", new { key, value });

    /// <summary>
    /// Logs an exception that the game has survived. Only the first line of its message is kept: the rest may quote saved data.
    /// </summary>
    public static void ReportException(Exception error)
    {
        if (VeyraServerSettings.SettingsLoaded && !VeyraServerSettings.Settings.ErrorReportingEnabled) return;
        string message = LogSecrets.Hide(error.Message.Split('\n')[0]);
        LogEvent("crashReport", new { type = error.GetType().Name, message, place = error.TargetSite?.DeclaringType?.Name });
    }

    /// <param name="fields">Objects whose members are added to the event. Another thread reads them, so don't change them later.</param>
    public static void LogEvent(string name, params object?[] fields)
    {
        var (time, splitTests) = (Clock.UtcNow, SplitTestNames);
        (file ??= new(FilePath)).Append(() => Describe(name, time, splitTests, fields));
        if (AnalyticsOverrides.Instance is { logSuccessfulAnalyticsEvents: true }) Log.Trace(nameof(AnalyticsManager), $"Noted {name}");
    }

    // For the first event of each kind, the JSON library takes as long as half a frame.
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

    /// <summary>Writes all pending lines, on this thread.</summary>
    internal static void Flush() => file?.WriteWaitingLines();

    [ProgramLoad]
    static void Reset()
    {
        (file, SplitTestNames) = (null, []);
        userProperties.Clear();
    }
}
