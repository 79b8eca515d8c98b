using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>
/// The content files and their names. A file's address is its path without the extension. A <c>catalogue.json</c> in any folder adds keys
/// and labels; its paths are relative to that folder, and <c>*</c> at the end of one matches everything below (its key then ends in
/// <c>*</c> too, which stands for the rest of each path):
/// <code>{ "keys": { "GameFramework": "screens/framework" }, "labels": { "Preload": ["screens/hub", "sounds/*"] } }</code>
/// </summary>
sealed class ContentIndex
{
    public const string FileName = "catalogue.json";

    readonly Dictionary<string, List<ContentEntry>> byAddress = new(StringComparer.Ordinal);
    readonly Dictionary<string, ContentEntry> byPath = new(StringComparer.Ordinal);
    readonly Dictionary<string, string> keys = new(StringComparer.Ordinal);
    readonly Dictionary<string, List<string>> labels = new(StringComparer.Ordinal);
    readonly ContentLoaders loaders = ContentLoaders.Current;

    public ContentIndex(IEnumerable<ContentEntry> entries)
    {
        Entries = [.. entries.OrderBy(e => e.Path, StringComparer.Ordinal)];
        foreach (var entry in Entries)
        {
            byPath[entry.Path] = entry;
            string address = AddressOf(entry);
            if (!byAddress.TryGetValue(address, out var same)) byAddress[address] = same = [];
            same.Add(entry);
        }
    }

    public IReadOnlyList<ContentEntry> Entries { get; }

    public IEnumerable<string> Addresses => byAddress.Keys.Concat(keys.Keys);

    public IReadOnlyDictionary<string, string> Keys => keys;

    public IReadOnlyDictionary<string, List<string>> Labels => labels;

    public string AddressOf(ContentEntry entry) => entry.Path[..^loaders.EndingOf(entry.Path).Length];

    public ContentEntry? AtPath(string path) => byPath.GetValueOrDefault(path);

    public IReadOnlyList<ContentEntry> At(string address) => byAddress.TryGetValue(address, out var found) ? found : [];

    /// <summary>The address that a key stands for. An address is returned as it is.</summary>
    public string Resolve(string key) => keys.GetValueOrDefault(key, key);

    /// <summary>The addresses behind a key or label, in a stable order.</summary>
    public IEnumerable<string> Find(string keyOrLabel) =>
        labels.TryGetValue(keyOrLabel, out var labelled) ? labelled : [Resolve(keyOrLabel)];

    /// <summary>Adds the keys and labels of a catalogue file.</summary>
    /// <exception cref="ContentException">It can't be read, or names something that isn't there.</exception>
    public void Add(string path, string json)
    {
        var node = AuthoredNode.FromJson(json, path);
        string folder = path.Contains('/') ? path[..(path.LastIndexOf('/') + 1)] : "";
        foreach (var section in node.Members)
        {
            foreach (var named in section.Members)
            {
                if (section.Name == "keys") AddKey(named, folder);
                else if (section.Name == "labels")
                {
                    if (!labels.TryGetValue(named.Name, out var list)) labels[named.Name] = list = [];
                    foreach (var item in named.Items) list.AddRange(Match(folder + item.Text, item).Where(a => !list.Contains(a)));
                }
                else throw section.Fault($"{section.Name} is unknown here: write \"keys\" or \"labels\".");
            }
        }
    }

    public void Add(JObject keysAndLabels)
    {
        foreach (var (key, address) in (JObject?)keysAndLabels["keys"] ?? []) keys[key] = (string)address!;
        foreach (var (label, addresses) in (JObject?)keysAndLabels["labels"] ?? []) labels[label] = [.. addresses!.Select(a => (string)a!)];
    }

    void AddKey(AuthoredNode named, string folder)
    {
        string address = folder + named.Text;
        if (!named.Name.EndsWith('*')) keys[named.Name] = address;
        else
            foreach (string found in Match(address, named))
                keys[string.Concat(named.Name.AsSpan(..^1), found.AsSpan(address.Length - 1))] = found;
    }

    IEnumerable<string> Match(string pattern, AuthoredNode place)
    {
        if (!pattern.EndsWith('*')) return [pattern];
        string start = pattern[..^1];
        var matching = Entries.Where(entry => entry.Path.StartsWith(start, StringComparison.Ordinal));
        var found = matching.Where(entry => !entry.Path.EndsWith(FileName, StringComparison.Ordinal)).Select(AddressOf).Distinct().ToList();
        return found.Count > 0 ? found : throw place.Fault($"There is nothing at {pattern}.");
    }
}

/// <summary>A content file.</summary>
/// <param name="Path">Relative to the content base, with "/" between folders.</param>
/// <param name="Hash">SHA-256 in lower-case hexadecimal; empty for files in a local folder.</param>
/// <param name="Needs">Paths of the files that this one refers to; empty for files in a local folder, which need no download.</param>
sealed record ContentEntry(string Path, long Size, string Hash, IReadOnlyList<string> Needs);

/// <summary>Where a piece of content is.</summary>
/// <param name="PrimaryKey">Its address.</param>
/// <param name="InternalId">The file or web address behind it.</param>
/// <param name="ContentType">The type that loading it returns.</param>
public sealed record ContentLocation(string PrimaryKey, string InternalId, Type ContentType);
