using System.Collections.Concurrent;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Backend.Server;

/// <summary>A fault in the content that the server reads.</summary>
/// <param name="file">Its path in the content folder.</param>
/// <param name="line">0 if unknown.</param>
public sealed class ServerContentException(string fault, string file, int line = 0)
    : Exception(line > 0 ? $"{file}({line}): {fault}" : $"{file}: {fault}")
{
    public string Fault { get; } = fault;
    public string File { get; } = file;
    public int Line { get; } = line;
}

/// <summary>Reads the JSON files of a content folder. Comments are allowed, and member names may be in any case.</summary>
sealed class ContentFiles(string folder)
{
    static readonly WrittenOut writtenOut = new();

    ConcurrentDictionary<string, ContentJson> parsed = new();

    public ContentJson Read(string path) => parsed.GetOrAdd(path, Parse);

    public byte[] ReadBytes(string path) => File.ReadAllBytes(Path.Combine(folder, path));

    /// <summary>The paths of a folder's files, sorted by name; none if there is no such folder.</summary>
    public IEnumerable<string> List(string subfolder, string pattern = "*.json", SearchOption depth = SearchOption.TopDirectoryOnly)
    {
        string place = Path.Combine(folder, subfolder);
        var found = Directory.Exists(place) ? Directory.EnumerateFiles(place, pattern, depth) : [];
        return found.Select(file => Path.GetRelativePath(folder, file).Replace('\\', '/')).Order(StringComparer.Ordinal);
    }

    /// <summary>The same files, with one of them changed in memory.</summary>
    public ContentFiles With(string path, Action<JToken> edit)
    {
        var changed = Read(path).Value.DeepClone();
        edit(changed);
        return new(folder) { parsed = new(parsed) { [path] = new(path, changed) } };
    }

    /// <param name="isOwnFormat">Whether a member that the record lacks is a typing error, not something that only the game reads.</param>
    public static JsonSerializer Reader(bool isOwnFormat) => new()
    {
        ContractResolver = writtenOut,
        DateTimeZoneHandling = DateTimeZoneHandling.Utc,
        MissingMemberHandling = isOwnFormat ? MissingMemberHandling.Error : MissingMemberHandling.Ignore,
    };

    ContentJson Parse(string path)
    {
        try
        {
            using var reader = new JsonTextReader(File.OpenText(Path.Combine(folder, path))) { DateParseHandling = DateParseHandling.None };
            return new(path, JToken.ReadFrom(reader, new() { DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error }));
        }
        catch (JsonReaderException fault)
        {
            throw new ServerContentException(fault.Message, path, fault.LineNumber);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            throw new ServerContentException($"The server needs this file, but can't read it: {fault.Message}", path);
        }
    }

    /// <summary>The server doesn't know the game's defaults, so a record's parameter without a default must be in the file.</summary>
    sealed class WrittenOut : DefaultContractResolver
    {
        protected override JsonObjectContract CreateObjectContract(Type objectType)
        {
            var contract = base.CreateObjectContract(objectType);
            var parameters = objectType.GetConstructors().SelectMany(constructor => constructor.GetParameters());
            foreach (var parameter in parameters.Where(parameter => !parameter.HasDefaultValue))
                if (contract.Properties.GetClosestMatchProperty(parameter.Name!) is { } member) member.Required = Required.Always;
            return contract;
        }
    }
}

/// <summary>A value from a content file, with its location for error messages.</summary>
sealed record ContentJson(string File, JToken Value)
{
    public IEnumerable<ContentJson> Items =>
        (Value as JArray ?? throw Fault("A list is expected here.")).Select(item => this with { Value = item });

    public IEnumerable<(string Name, ContentJson Json)> Members => (Value as JObject ?? throw Fault("An object is expected here."))
        .Properties().Select(member => (member.Name, this with { Value = member.Value }));

    public ContentJson this[string name] => Find(name) ?? throw Fault($"\"{name}\" is missing here.");

    public ContentJson? Find(string name) =>
        (Value as JObject)?.GetValue(name, StringComparison.OrdinalIgnoreCase) is { } member ? this with { Value = member } : null;

    /// <inheritdoc cref="ContentFiles.Reader"/>
    public T As<T>(bool isOwnFormat = true)
    {
        try { return Value.ToObject<T>(ContentFiles.Reader(isOwnFormat)) ?? throw Fault("A value is expected here, not null."); }
        catch (JsonSerializationException fault) { throw new ServerContentException(fault.Message, File, fault.LineNumber); }
        catch (JsonReaderException fault) { throw new ServerContentException(fault.Message, File, fault.LineNumber); }
        catch (Exception fault) when (fault is ArgumentException or FormatException or OverflowException) { throw Fault(fault.Message); }
    }

    public ServerContentException Fault(string fault) => new(fault, File, ((IJsonLineInfo)Value).LineNumber);
}
