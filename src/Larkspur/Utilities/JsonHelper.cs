using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Larkspur.Utilities;

/// <summary>Comparing, shortening and cleaning trees of JSON tokens. No function changes the trees that it is given.</summary>
public static class JsonHelper
{
    public static readonly string DefaultDateFormatString = "yyyy'-'MM'-'dd'T'HH':'mm':'ss.FFFFFFFK";

    public static string DateToISOString(DateTime _date) => _date.ToString(DefaultDateFormatString, CultureInfo.InvariantCulture);

    /// <summary>Replaces a date with its text; leaves other tokens as they are.</summary>
    public static void ConvertJTokenDateToString(ref JToken? _token)
    {
        if (_token is JValue { Type: JTokenType.Date } date)
            _token = new JValue(DateToISOString(date.Value is DateTimeOffset offset ? offset.DateTime : (DateTime)date.Value!));
    }

    /// <summary>True for the boolean true and for the text "true" in any case; numbers are never true.</summary>
    public static bool IsJTokenTrue(JToken? _token) => _token?.Type switch
    {
        JTokenType.Boolean => (bool)_token,
        JTokenType.String => string.Equals((string?)_token, "true", StringComparison.OrdinalIgnoreCase),
        _ => false,
    };

    /// <summary>Compact JSON without empty arrays and objects.</summary>
    public static string SerializeToMinimalJson(object _obj) => RemoveEmptyChildren(JToken.FromObject(_obj)).ToString(Formatting.None);

    public static JToken RemoveEmptyChildren(JToken _token)
    {
        switch (_token)
        {
            case JObject members:
                var cleanObject = new JObject();
                foreach (var member in members.Properties())
                {
                    var value = member.Value.HasValues ? RemoveEmptyChildren(member.Value) : member.Value;
                    if (!IsEmptyOrDefault(value)) cleanObject.Add(member.Name, value);
                }
                return cleanObject;
            case JArray elements:
                var cleanArray = new JArray();
                foreach (var element in elements)
                {
                    var value = element.HasValues ? RemoveEmptyChildren(element) : element;
                    if (!IsEmptyOrDefault(value)) cleanArray.Add(value);
                }
                return cleanArray;
            default: return _token;
        }
    }

    public static bool IsEmptyOrDefault(JToken _token) => _token is JArray or JObject && !_token.HasValues;

    // What changed between two trees: "+" for new values, "-" for old ones.

    const int NestedStringLength = 50;

    static readonly BetterJTokenEqualityComparer elementComparer = new();

    /// <summary>The changes; an empty object if there are none.</summary>
    /// <param name="MaxStringLength">Longer texts are truncated if that saves anything; 0 truncates none.</param>
    public static JObject FindDiff(JToken? Current, JToken? Model, int MaxStringLength = NestedStringLength)
    {
        if (BetterDeepEquals(Current, Model)) return [];
        if (Current is null) return Change(null, Model);
        if (Model is null || Current.Type != Model.Type) return Change(Current, Model);
        return Current switch
        {
            JObject current => DiffObjects(current, (JObject)Model, MaxStringLength),
            JArray current => DiffArrays(current, (JArray)Model, MaxStringLength),
            _ => Change(Truncated(Current, MaxStringLength), Truncated(Model, MaxStringLength)),
        };
    }

    static JObject Change(JToken? current, JToken? model) =>
        new() { ["+"] = current ?? JValue.CreateNull(), ["-"] = model ?? JValue.CreateNull() };

    static JObject DiffObjects(JObject current, JObject model, int maxStringLength)
    {
        var diff = new JObject();
        foreach (var member in current.Properties())
            if (!model.ContainsKey(member.Name)) diff[member.Name] = new JObject { ["+"] = Truncated(member.Value, maxStringLength) };
        foreach (var member in model.Properties())
            if (!current.ContainsKey(member.Name)) diff[member.Name] = new JObject { ["-"] = Truncated(member.Value, maxStringLength) };
        foreach (var member in current.Properties())
        {
            if (!model.TryGetValue(member.Name, StringComparison.Ordinal, out var old) || BetterDeepEquals(member.Value, old)) continue;
            JToken? value = member.Value;
            ConvertJTokenDateToString(ref old);
            ConvertJTokenDateToString(ref value);
            ConvertJTokenStringToObject(ref old, maxStringLength);
            ConvertJTokenStringToObject(ref value, maxStringLength);
            var nested = FindDiff(value, old);
            if (nested.HasValues) diff[member.Name] = nested;
        }
        return diff;
    }

    static JObject DiffArrays(JArray current, JArray model, int maxStringLength)
    {
        var diff = new JObject();
        var added = new JArray(current.Except(model, elementComparer).Select(e => Truncated(e, maxStringLength)));
        var removed = new JArray(model.Except(current, elementComparer).Select(e => Truncated(e, maxStringLength)));
        if (added.HasValues) diff["+"] = added;
        if (removed.HasValues) diff["-"] = removed;
        return diff;
    }

    static JToken Truncated(JToken token, int maxStringLength)
    {
        if (maxStringLength == 0 || token.Type != JTokenType.String) return token;
        string text = (string)token!;
        if (text.Length <= maxStringLength) return token;
        string suffix = $"... Truncated(Length: {text.Length})";
        return maxStringLength + suffix.Length < text.Length ? new JValue(text[..maxStringLength] + suffix) : token;
    }

    /// <summary>Parses a long text that is a JSON object, so that it can be compared member by member.</summary>
    static void ConvertJTokenStringToObject(ref JToken? token, int minimumStringLength)
    {
        if (token is not JValue { Type: JTokenType.String, Value: string text }) return;
        if (text.Length < Math.Max(minimumStringLength, 2) || text[0] != '{' || text[^1] != '}') return;
        try { token = JToken.Parse(text); }
        catch (JsonReaderException) { }         // it only looked like JSON
    }

    /// <summary>Converts a diff to one line per change, with a dotted path.</summary>
    public static JArray CompressDiff(JToken? Current)
    {
        var lines = new JArray();
        AddLines(Current, "", lines);
        return lines;
    }

    static void AddLines(JToken? diff, string path, JArray lines)
    {
        if (diff is not JObject members) { lines.Add($"{path}: + {diff}"); return; }
        var (added, removed) = (members["+"], members["-"]);
        if (added != null && removed is JArray)
        {
            lines.Add($"{path}: - {Compact(removed)}");
            lines.Add($"{path}: + {Compact(added)}");
        }
        else if (added != null && removed != null) lines.Add($"{path}: {Compact(removed)} -> {Compact(added)}");
        else if (added != null) lines.Add($"{path}: + {Compact(added)}");
        else if (removed != null) lines.Add($"{path}: - {Compact(removed)}");
        else
            foreach (var member in members.Properties()) AddLines(member.Value, path == "" ? member.Name : $"{path}.{member.Name}", lines);
    }

    static string Compact(JToken token) => token.ToString(Formatting.None).Replace('"', '\'');

    public sealed class BetterJTokenEqualityComparer : JTokenEqualityComparer, IEqualityComparer<JToken>
    {
        bool IEqualityComparer<JToken>.Equals(JToken? x, JToken? y) => BetterDeepEquals(x, y);
    }

    /// <param name="ignoreKey">A member of the outermost objects to ignore.</param>
    public static bool BetterDeepEquals(JToken? jTok, JToken? oTok, string? ignoreKey = null)
    {
        if (jTok is null || oTok is null) return jTok is null && oTok is null;
        if (jTok.Type != oTok.Type && !(IsText(jTok) && IsText(oTok))) return false;
        switch (jTok)
        {
            case JObject members:
                var others = (JObject)oTok;
                bool Counts(JProperty member) => string.IsNullOrEmpty(ignoreKey) || member.Name != ignoreKey;
                int matched = 0;
                foreach (var member in members.Properties().Where(Counts))
                {
                    if (!others.TryGetValue(member.Name, StringComparison.Ordinal, out var other) || !BetterDeepEquals(member.Value, other))
                        return false;
                    matched++;
                }
                return matched == others.Properties().Count(Counts);
            case JArray elements:
                var array = (JArray)oTok;
                if (elements.Count != array.Count) return false;
                for (int i = 0; i < elements.Count; i++)
                    if (!BetterDeepEquals(elements[i], array[i])) return false;
                return true;
            default:
                ConvertJTokenDateToString(ref jTok);
                ConvertJTokenDateToString(ref oTok);
                return jTok!.Type == oTok!.Type && JToken.DeepEquals(jTok, oTok);
        }
    }

    static bool IsText(JToken token) => token.Type is JTokenType.String or JTokenType.Date;
}
