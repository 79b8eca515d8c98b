using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>
/// Small values stored on this device: settings, and what the player has already seen. The engine saves changes about a second later,
/// when the window loses focus, and on exit; <see cref="Save"/> does it at once. A value read as another type than it was set as
/// counts as missing. Thread-safe.
/// </summary>
public static class Preferences
{
    const string FileName = "preferences.json";
    const double SecondsUntilSaved = 1;

    static readonly Lock guard = new(), writing = new();
    static Dictionary<string, object>? values;
    static bool isChanged, mayWrite;
    static double changedAt;

    public static int GetInt(string key, int absent = 0) => Get(key, absent);
    public static float GetFloat(string key, float absent = 0) => Get(key, absent);
    public static string GetText(string key, string absent = "") => Get(key, absent);

    public static void SetInt(string key, int value) => Set(key, value);
    public static void SetFloat(string key, float value) => Set(key, value);
    public static void SetText(string key, string value) => Set(key, value);

    public static bool Has(string key) { lock (guard) return Values().ContainsKey(key); }

    public static void Delete(string key)
    {
        lock (guard)
            if (Values().Remove(key)) MarkChanged();
    }

    public static void DeleteAll()
    {
        lock (guard)
        {
            if (Values().Count == 0) return;
            values!.Clear();
            MarkChanged();
        }
    }

    /// <summary>Writes all changes to disk now. A failure is logged, and the next save tries again.</summary>
    /// <returns>Whether everything has been saved.</returns>
    public static bool Save()
    {
        lock (writing)
        {
            string text;
            lock (guard)
            {
                if (!isChanged || !mayWrite) return !isChanged;
                text = JsonConvert.SerializeObject(values, Formatting.Indented);
                isChanged = false;
            }
            try
            {
                SafeFile.Write(FilePath, text);
                return true;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                lock (guard) MarkChanged();
                EngineLog.Error($"The preferences could not be saved to {FilePath}: {error.Message}");
                return false;
            }
        }
    }

    /// <summary>Saves in the background once changes are old enough. Runs each frame.</summary>
    internal static void Step()
    {
        if (!isChanged || Clock.UnscaledTime - changedAt < SecondsUntilSaved) return;
        lock (guard) changedAt = Clock.UnscaledTime;      // don't save again while this is in progress
        Background.Run(Save).Forget();
    }

    /// <summary>Clears the values in memory; the next access reads the file again.</summary>
    internal static void Forget()
    {
        lock (writing)
            lock (guard) (values, isChanged) = (null, false);
    }

    static string FilePath => Path.Combine(AppFolders.Data, FileName);

    static T Get<T>(string key, T absent)
    {
        lock (guard) return Values().TryGetValue(key, out var value) && value is T fitting ? fitting : absent;
    }

    static void Set(string key, object value)
    {
        ArgumentNullException.ThrowIfNull(value);
        lock (guard)
        {
            if (Values().TryGetValue(key, out var present) && present.Equals(value)) return;
            values![key] = value;
            MarkChanged();
        }
    }

    static void MarkChanged()
    {
        if (!isChanged) changedAt = Clock.UnscaledTime;
        isChanged = true;
    }

    static Dictionary<string, object> Values() => values ??= Read();

    static Dictionary<string, object> Read()
    {
        string path = FilePath;
        mayWrite = true;
        if (!File.Exists(path)) return [];
        try { return Parse(File.ReadAllText(path)); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or JsonException or OverflowException)
        {
            try
            {
                EngineLog.Error($"The preferences could not be read ({error.Message}). "
                    + $"Everything starts at its default; the file is kept as {SafeFile.SetAside(path)}.");
            }
            catch (Exception stuck) when (stuck is IOException or UnauthorizedAccessException)
            {
                mayWrite = false;
                EngineLog.Error($"The preferences in {path} can't be read ({error.Message}) nor moved. They stay untouched, "
                    + "and changes last until the program ends.");
            }
            return [];
        }
    }

    static Dictionary<string, object> Parse(string text)
    {
        using var reader = new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None };
        var read = new Dictionary<string, object>();
        foreach (var (key, value) in JObject.Load(reader))
        {
            read[key] = value!.Type switch
            {
                JTokenType.Integer => (int)value,
                JTokenType.Float => (float)value,
                JTokenType.String => (string)value!,
                _ => throw new JsonException($"\"{key}\" is neither a number nor a text"),
            };
        }
        if (reader.Read()) throw new JsonException("something follows the end");
        return read;
    }
}
