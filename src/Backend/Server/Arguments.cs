using Backend.Client;
using Newtonsoft.Json.Linq;

namespace Backend.Server;

/// <summary>What a caller sent. Every value is checked when it is read; an invalid one throws a <see cref="BadArgument"/>.</summary>
sealed class Arguments(JObject json)
{
    const int LongestText = 200, LongestList = 1000;

    public JObject Json => json;

    public bool Has(string name) => json[name] is { Type: not JTokenType.Null };

    public string Text(string name, int longest = LongestText) => TextOf(json[name], name, longest);

    public string? OptionalText(string name) => Has(name) ? Text(name) : null;

    /// <summary>A whole number, 0 or more.</summary>
    public int Number(string name) => NumberOf(json[name], name);

    public int SignedNumber(string name) => (int)Whole(json[name], name, int.MinValue, int.MaxValue);

    public bool Flag(string name) => json[name] is { Type: JTokenType.Boolean } flag ? (bool)flag : throw Unfit(name, "true or false");

    public bool OptionalFlag(string name) => Has(name) && Flag(name);

    public Arguments Object(string name) => ObjectOf(json[name], name);

    public List<Arguments> Objects(string name) => List(name, item => ObjectOf(item, name));

    public List<string> Texts(string name) => List(name, item => TextOf(item, name, LongestText));

    public List<string> OptionalTexts(string name) => Has(name) ? Texts(name) : [];

    public List<int> Numbers(string name) => List(name, item => NumberOf(item, name));

    public List<T> List<T>(string name, Func<JToken, T> read) =>
        json[name] is JArray { Count: <= LongestList } list ? [.. list.Select(read)] : throw Unfit(name, $"a list of up to {LongestList}");

    public static long Whole(JToken? value, string name, long least, long most) =>
        value is JValue { Value: long number } && number >= least && number <= most
            ? number
            : throw Unfit(name, $"a whole number from {least} to {most}");

    /// <summary>Refuses control characters: strings end up in table keys and log lines.</summary>
    public static string TextOf(JToken? value, string name, int longest = LongestText) =>
        value is JValue { Value: string text } && text.Length <= longest && !text.Any(char.IsControl)
            ? text
            : throw Unfit(name, $"a text of at most {longest} characters");

    static int NumberOf(JToken? value, string name) => (int)Whole(value, name, 0, int.MaxValue);

    static Arguments ObjectOf(JToken? value, string name) => value is JObject members ? new(members) : throw Unfit(name, "an object");

    /// <summary>Never quotes the value, which may be a secret.</summary>
    static BadArgument Unfit(string name, string expected) => new($"{name} must be {expected}.");
}

/// <summary>Becomes InvalidRequest for an operation, and InvalidArgument for a function.</summary>
sealed class BadArgument(string message) : Exception(message);

/// <summary>Ends a call with an error answer.</summary>
sealed class ApiFailure(ApiErrorCode code, string message) : Exception(message)
{
    public ApiErrorCode Code { get; } = code;

    /// <summary>Whether the changes that the call has made so far are still committed, such as the count of wrong guesses.</summary>
    public bool KeepsChanges { get; init; }
}
