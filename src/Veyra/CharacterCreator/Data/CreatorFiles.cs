using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Veyra.CharacterCreator;

/// <summary>Reads and writes the text of the characters file and the styles file.</summary>
public static class CreatorFiles
{
    /// <summary>An empty file is an empty record.</summary>
    /// <exception cref="JsonException">The text isn't such a record.</exception>
    public static T Read<T>(string text) where T : new() => JsonConvert.DeserializeObject<T>(text) ?? new();

    /// <summary>
    /// The same record always gives the same text, with a line for each skin and swatch, so that changes make for small diffs.
    /// </summary>
    public static string Write(object record)
    {
        var text = new StringBuilder();
        Write(JToken.FromObject(record), text, "");
        return text.Append('\n').ToString();
    }

    static void Write(JToken token, StringBuilder text, string indent)
    {
        if (IsFlat(token))
        {
            text.Append(OneLine(token));
            return;
        }
        string inner = indent + "  ";
        text.Append(token is JArray ? '[' : '{');
        bool followsValue = false;
        foreach (var child in token.Children())
        {
            var value = (child as JProperty)?.Value ?? child;
            // Consecutive plain values share a line.
            text.Append(child.Previous is null ? "" : ",").Append(followsValue && value is JValue ? " " : "\n" + inner);
            if (child is JProperty member) text.Append(Key(member));
            Write(value, text, inner);
            followsValue = value is JValue;
        }
        text.Append('\n').Append(indent).Append(token is JArray ? ']' : '}');
    }

    /// <summary>A value, or a record that contains only values.</summary>
    static bool IsFlat(JToken token) =>
        !token.HasValues || token is JObject members && members.PropertyValues().All(value => !value.HasValues);

    static string OneLine(JToken token) => token is JObject { HasValues: true } members
        ? $"{{ {string.Join(", ", members.Properties().Select(member => Key(member) + OneLine(member.Value)))} }}"
        : token.ToString(Formatting.None);

    static string Key(JProperty member) => JsonConvert.ToString(member.Name) + ": ";
}
