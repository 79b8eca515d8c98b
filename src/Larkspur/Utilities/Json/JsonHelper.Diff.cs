using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Larkspur.Utilities;

// What changed between two trees: "+" for what is new, "-" for what was there before.
public static partial class JsonHelper
{
    const int NestedStringLength = 50;

    static readonly BetterJTokenEqualityComparer elementComparer = new();

    /// <summary>An object that is empty when nothing changed.</summary>
    /// <param name="MaxStringLength">Longer texts are cut where that saves anything; 0 cuts none.</param>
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

    static JObject Change(JToken? current, JToken? model) => new() { ["+"] = current ?? JValue.CreateNull(), ["-"] = model ?? JValue.CreateNull() };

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

    /// <summary>Lets a long text that holds a JSON object be compared member by member.</summary>
    static void ConvertJTokenStringToObject(ref JToken? token, int minimumStringLength)
    {
        if (token is not JValue { Type: JTokenType.String, Value: string text }) return;
        if (text.Length < Math.Max(minimumStringLength, 2) || text[0] != '{' || text[^1] != '}') return;
        try { token = JToken.Parse(text); }
        catch (JsonReaderException) { }         // it only looked like JSON
    }

    /// <summary>A diff as one line for each change, addressed by a dotted path.</summary>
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
}
