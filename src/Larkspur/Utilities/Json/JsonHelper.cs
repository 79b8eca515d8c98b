using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Larkspur.Utilities;

/// <summary>Comparing, shortening and cleaning trees of JSON tokens. No function changes the trees that it is given.</summary>
public static partial class JsonHelper
{
    public static readonly string DefaultDateFormatString = "yyyy'-'MM'-'dd'T'HH':'mm':'ss.FFFFFFFK";

    public static string DateToISOString(DateTime _date) => _date.ToString(DefaultDateFormatString, CultureInfo.InvariantCulture);

    /// <summary>Replaces the caller's reference to a date by its text; anything else stays.</summary>
    public static void ConvertJTokenDateToString(ref JToken? _token)
    {
        if (_token is JValue { Type: JTokenType.Date } date)
            _token = new JValue(DateToISOString(date.Value is DateTimeOffset offset ? offset.DateTime : (DateTime)date.Value!));
    }

    /// <summary>True for the truth value and for the text "true" in any case; numbers are never true.</summary>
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
}
