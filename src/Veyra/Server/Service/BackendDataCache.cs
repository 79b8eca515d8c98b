using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;
using Backend.Transport;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Veyra.Server;

/// <summary>
/// This device's cache of the catalogue and the title data, which are large and rarely change: the server sends only what differs. Each
/// value is a gzip file with a four-byte, little-endian hash, followed by JSON in ASCII.
/// </summary>
public sealed class BackendDataCache
{
    /// <param name="data">Null when nothing is cached.</param>
    /// <param name="cacheHash">The server's hash; 0 when nothing is cached.</param>
    public sealed record CachedData(JToken? data = null, int cacheHash = 0);

    public CachedData CatalogCache { get; private set; } = new();

    /// <summary>By key, including its version.</summary>
    public Dictionary<string, CachedData> TitleDataCache { get; private set; } = [];

    /// <summary>The packs whose first-time bonus the player has had; null if the server didn't say.</summary>
    public JObject? hasClaimedBonusCurrency;

    public static string CacheLocation => Path.Combine(AppFolders.Data, "Caching");
    public static string CatalogCacheLocation => Path.Combine(CacheLocation, "Catalog.cache");

    public static string GetTitleDataCacheLocation(string key) => Path.Combine(CacheLocation, key + ".cache");

    public async Task LoadCachedData(string catalogVersion, IEnumerable<string> titleDataKeys)
    {
        CatalogCache = LoadCachedFileDataSingle(CatalogCacheLocation);
        TitleDataCache = titleDataKeys.ToDictionary(key => key, key => LoadCachedFileDataSingle(GetTitleDataCacheLocation(key)));
        var answer = await ServerService.Server.ServerScript.ExecuteFunctionAsync("Entity-LoadCachedData", new()
        {
            ["catalogVersion"] = catalogVersion,
            ["catalogHash"] = CatalogCache.cacheHash,
            ["keys"] = TitleDataCache.ToDictionary(entry => entry.Key, entry => entry.Value.cacheHash),
        }, allowTelemetry: false);

        if (answer["catalog"] is JObject catalog) CatalogCache = Keep(catalog, CatalogCacheLocation);
        foreach (var (key, value) in answer["titleData"] as JObject ?? [])
        {
            // Keys become file names, so the server can't add any.
            if (value is JObject entry && TitleDataCache.ContainsKey(key))
                TitleDataCache[key] = Keep(entry, GetTitleDataCacheLocation(key));
        }
        hasClaimedBonusCurrency = answer["hasClaimedBonusCurrency"] as JObject;
    }

    /// <summary>An unreadable file counts as missing, so the server sends its value again.</summary>
    public static CachedData LoadCachedFileDataSingle(string path)
    {
        if (!File.Exists(path)) return new();
        try
        {
            using var unpacked = new MemoryStream();
            using (var file = new GZipStream(File.OpenRead(path), CompressionMode.Decompress)) file.CopyTo(unpacked);
            var bytes = unpacked.GetBuffer().AsSpan(0, (int)unpacked.Length);
            return new(Wire.Parse(Encoding.ASCII.GetString(bytes[sizeof(int)..])), BinaryPrimitives.ReadInt32LittleEndian(bytes));
        }
        catch (Exception error)
        {
            EngineLog.Error($"The cached data in {path} can't be read, and will be downloaded again: {error.Message}");
            return new();
        }
    }

    /// <summary>A failure is only logged: this run has the value, and the next asks again.</summary>
    public static void SaveCachedFileDataSingle(string path, CachedData? cachedData)
    {
        if (cachedData?.data is not { } data) return;
        try
        {
            using var packed = new MemoryStream();
            using (var writer = new BinaryWriter(new GZipStream(packed, CompressionLevel.Fastest, leaveOpen: true)))
            {
                var onlyAscii = new JsonSerializerSettings { StringEscapeHandling = StringEscapeHandling.EscapeNonAscii };
                writer.Write(cachedData.cacheHash);
                writer.Write(Encoding.ASCII.GetBytes(JsonConvert.SerializeObject(data, onlyAscii)));
            }
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            SafeFile.Write(path, packed.ToArray());
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"The cached data can't be written to {path}: {error.Message}");
        }
    }

    static CachedData Keep(JObject answered, string path)
    {
        var entry = new CachedData(answered["data"] is { Type: not JTokenType.Null } data ? data : null, (int?)answered["cacheHash"] ?? 0);
        SaveCachedFileDataSingle(path, entry);
        return entry;
    }
}
