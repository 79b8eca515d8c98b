using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>
/// An object in a sound file. Reading a field marks it as known, so that <see cref="End"/> can report the unknown
/// ones; every fault has its line.
/// </summary>
sealed class RecipeNode(JObject json, string file)
{
    /// <summary>
    /// The allowed range of a field's numbers, wherever it is used. Anything else gives silence, noise, or
    /// more samples than fit into memory.
    /// </summary>
    static readonly Dictionary<string, (float Least, float Most)> limits = new()
    {
        ["step"] = (0.001f, 16), ["at"] = (0, 30), ["gap"] = (0, 60), ["env"] = (0, 30), ["echo"] = (0, 64), ["max"] = (1, 64),
        ["db"] = (-80, 40), ["loudness"] = (-70, 0), ["pan"] = (-1, 1), ["room"] = (0, 2), ["vary"] = (0, 1200), ["duck"] = (-80, 60),
        ["bpm"] = (20, 400), ["beats"] = (1, 16), ["swing"] = (0, 1), ["ratio"] = (0.01f, 64), ["hz"] = (0, Highest),
    };

    /// <summary>For all other fields: no frequency is higher.</summary>
    const float Highest = 24_000;

    readonly HashSet<string> known = [];

    public string File => file;

    public JObject Json => json;

    public static RecipeNode Parse(ContentFile source)
    {
        try
        {
            using var reader = new JsonTextReader(new StringReader(source.ReadText()));
            return new(JObject.Load(reader, new() { DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error }), source.Path);
        }
        catch (JsonReaderException error) { throw new ContentException(error.Message, source.Path, error.LineNumber, error); }
    }

    public bool Has(string name) => json.ContainsKey(name);

    public string? Text(string name) => Get(name) switch
    {
        null => null,
        { Type: JTokenType.String } text => (string)text!,
        var other => throw Fault($"{name} must be a text in quotes", other),
    };

    public float? Number(string name) => Get(name) is { } value ? NumberOf(value, name) : null;

    /// <summary>A list of at least one number, and at most <paramref name="most"/>.</summary>
    public float[]? Numbers(string name, int most)
    {
        if (Get(name) is not { } value) return null;
        if (value is not JArray { Count: > 0 } row || row.Count > most)
            throw Fault($"{name} must be a list of 1 to {most} numbers, as in [1, 0.5]", value);
        return [.. row.Select(v => NumberOf(v, name))];
    }

    public RecipeNode? Node(string name) => Get(name) switch
    {
        null => null,
        JObject inner => new(inner, file),
        var other => throw Fault($"{name} must be an object in braces", other),
    };

    public JArray Row(string name) => Get(name) as JArray ?? throw Fault($"{name} must be a list in brackets", Get(name) ?? json);

    /// <summary>The objects of a map, with their names.</summary>
    public IEnumerable<(string Name, RecipeNode Node)> Entries()
    {
        foreach (var property in json.Properties())
            yield return (property.Name, property.Value is JObject inner
                ? new(inner, file)
                : throw Fault($"{property.Name} must be an object in braces", property));
    }

    /// <exception cref="ContentException">There is a field that nobody has read.</exception>
    public void End()
    {
        foreach (var property in json.Properties())
            if (!known.Contains(property.Name))
                throw Fault($"There is no field {property.Name} here.{NearestName.Suggest(property.Name, known)}", property);
    }

    public ContentException Fault(string fault, JToken? at = null) => new(fault, file, ((IJsonLineInfo)(at ?? json)).LineNumber);

    /// <param name="name">The field whose limits apply.</param>
    public float NumberOf(JToken value, string name)
    {
        if (value.Type is not (JTokenType.Float or JTokenType.Integer)) throw Fault($"{name} must be a number", value);
        var (least, most) = limits.GetValueOrDefault(name, (-Highest, Highest));
        float number = (float)value;
        return number >= least && number <= most ? number : throw Fault($"{name} must be between {least} and {most}", value);
    }

    JToken? Get(string name)
    {
        known.Add(name);
        return json.GetValue(name);
    }
}
