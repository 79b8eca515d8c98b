using System.Security.Cryptography;
using System.Text.RegularExpressions;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>
/// Lists the content at a web address: each file with its size, its hash and the files that it refers to, and all keys and labels.
/// <see cref="Write"/> creates it in a content folder before the upload.
/// </summary>
public static partial class ContentManifest
{
    public const string FileName = "manifest.json";

    /// <summary>Writes the manifest into a content folder.</summary>
    public static void Write(string folder)
    {
        var source = new FolderSource(Path.GetFullPath(folder));
        var files = new JArray();
        foreach (var entry in source.Index.Entries)
        {
            if (entry.Path == FileName) continue;
            var bytes = source.Read(entry);
            files.Add(new JObject
            {
                ["path"] = entry.Path,
                ["size"] = bytes.Length,
                ["sha256"] = Convert.ToHexStringLower(SHA256.HashData(bytes)),
                ["needs"] = new JArray(FindNeeds(entry, bytes, source.Index)),
            });
        }
        var manifest = new JObject
        {
            ["files"] = files,
            ["keys"] = JObject.FromObject(source.Index.Keys),
            ["labels"] = JObject.FromObject(source.Index.Labels),
        };
        File.WriteAllText(Path.Combine(folder, FileName), manifest.ToString(Formatting.None));
    }

    internal static ContentIndex Read(string json, string place)
    {
        try
        {
            var manifest = JObject.Parse(json);
            static string[] NeedsOf(JToken file) => [.. file["needs"]!.Select(path => (string)path!)];
            var entries = manifest["files"]!.Select(f => new ContentEntry((string)f["path"]!, (uint)f["size"]!, Hash(f), NeedsOf(f)));
            var index = new ContentIndex(entries);
            index.Add(manifest);
            return index;
        }
        catch (Exception error)             // the file may contain anything at all
        {
            throw new ContentException($"This isn't a content manifest: {error.Message}", place, cause: error);
        }
    }

    /// <summary>Hashes serve as file names on this device, so nothing else may pass for one.</summary>
    static string Hash(JToken file) =>
        (string?)file["sha256"] is { Length: 64 } hash && hash.All(char.IsAsciiHexDigitLower)
            ? hash
            : throw new FormatException($"{file["path"]} has no SHA-256.");

    /// <summary>
    /// Templates and settings name other content in quotes. A text that just happens to match an address costs an
    /// unnecessary download, nothing more.
    /// </summary>
    static IEnumerable<string> FindNeeds(ContentEntry entry, byte[] bytes, ContentIndex index)
    {
        if (Path.GetExtension(entry.Path) is not (".xml" or ".json") || Path.GetFileName(entry.Path) == ContentIndex.FileName) return [];
        return Quoted().Matches(System.Text.Encoding.UTF8.GetString(bytes))
            .SelectMany(m => m.Groups[1].Value.Split(','))
            .Select(text => index.Resolve(text.Trim()))
            .Select(address => index.At(address).Count > 0 || !address.Contains('/') ? address : address[..address.LastIndexOf('/')])
            .SelectMany(index.At)
            .Select(e => e.Path).Where(p => p != entry.Path).Distinct().Order(StringComparer.Ordinal);
    }

    [GeneratedRegex("\"([^\"\r\n]+)\"")]
    private static partial Regex Quoted();
}
