using System.Text;
using Backend.Client;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Backend.Transport;

/// <summary>JSON as both ends read and write it. Strings that look like dates stay strings.</summary>
public static class Wire
{
    /// <summary>The game recognises a response that was cut off by these words.</summary>
    public const string BrokenOff = "Received no data in response";

    static readonly JsonLoadSettings loading = new() { LineInfoHandling = LineInfoHandling.Ignore };

    public static JsonSerializer Serializer { get; } = JsonSerializer.Create(new JsonSerializerSettings
    {
        DateParseHandling = DateParseHandling.None,
        DateTimeZoneHandling = DateTimeZoneHandling.Utc,
        NullValueHandling = NullValueHandling.Ignore,
    });

    /// <exception cref="JsonReaderException">The text isn't one JSON value.</exception>
    public static JToken Parse(string text)
    {
        using var reader = new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None };
        var value = JToken.ReadFrom(reader, loading);
        while (reader.Read()) { }                               // anything but comments after the value is an error
        return value;
    }

    /// <summary>For callers' input: other readers fail on much that <see cref="Parse"/> accepts, such as undefined and comments.</summary>
    /// <inheritdoc cref="Parse"/>
    public static JToken ParseStrictly(string text)
    {
        var reader = new System.Text.Json.Utf8JsonReader(Encoding.UTF8.GetBytes(text));
        try { while (reader.Read()) { } }
        catch (System.Text.Json.JsonException fault) { throw new JsonReaderException(fault.Message, fault); }
        return Parse(text);
    }

    public static JObject ToJson(object record) => JObject.FromObject(record, Serializer);

    public static string ToText(this JToken value) => value.ToString(Formatting.None);

    public static string Answer(JToken result) => $"{{\"result\":{result.ToText()}}}";

    public static string Answer(ApiError error) => new JObject
    {
        ["error"] = new JObject
        {
            ["httpCode"] = error.HttpCode,
            ["httpStatus"] = error.HttpStatus,
            ["code"] = (int)error.Code,
            ["name"] = error.Code.ToString(),
            ["message"] = error.Message,
        },
    }.ToText();
}
