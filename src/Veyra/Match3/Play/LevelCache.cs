using Larkspur.Logging;
using Veyra.Server;

namespace Veyra.Match3;

/// <summary>Caches levels from the server on this device. They never expire: a new version of a level needs a new path.</summary>
public static class LevelCache
{
    const string Folder = "LevelCache", Ending = ".m3Cache", LogTag = nameof(Match3LevelService);

    public static bool Has(string path) => File.Exists(FileOf(path));

    /// <summary>Loads a level's data from the cache, or else from the server. Cache errors are only logged.</summary>
    public static async Task<byte[]> Load(string path)
    {
        string file = FileOf(path) ?? throw new InvalidOperationException($"The level path \"{path}\" leads out of the folder {Folder}.");
        byte[] bytes = [];
        OnDisk(() => bytes = File.Exists(file) ? File.ReadAllBytes(file) : []);
        if (bytes.Length > 0)
        {
            Log.Info(LogTag, $"Loaded map from local cache: {path}\n{bytes.Length} bytes");
            return bytes;
        }
        bytes = await Download(path);
        OnDisk(() =>
        {
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            SafeFile.Write(file, bytes);
            Log.Info(LogTag, $"Saved map in local cache: {path}\n{bytes.Length} bytes");
        });
        return bytes;
    }

    /// <summary>Deletes a corrupt level, so that it is downloaded again.</summary>
    public static void Forget(string path)
    {
        if (Has(path)) OnDisk(() => File.Delete(FileOf(path)!));
    }

    /// <summary>Null for a path that leads out of the folder.</summary>
    static string? FileOf(string path)
    {
        if (path.Contains('\0')) return null;
        string folder = Path.GetFullPath(Path.Combine(AppFolders.Data, Folder)) + Path.DirectorySeparatorChar;
        string file = Path.GetFullPath(Path.Combine(folder, path + Ending));
        return file.StartsWith(folder, StringComparison.Ordinal) ? file : null;
    }

    // The URL may contain a secret, so it is never logged.
    static async Task<byte[]> Download(string path)
    {
        var client = BackendServerAdapter.ClientAPI;
        var answer = await client.GetContentUrlAsync(path);
        if (answer.Result is not { Url.Length: > 0 } address)
            throw new InvalidOperationException($"Failed to get content download URL: {answer.Error?.Message}");
        using var web = client.Settings.CreateHttpClient();
        byte[] bytes = await web.GetByteArrayAsync(address.Url);
        if (bytes.Length == 0) throw new InvalidDataException($"The level {path} came empty.");
        Log.Info(LogTag, $"Downloaded {bytes.Length} bytes for {path}");
        return bytes;
    }

    static void OnDisk(Action work)
    {
        try { work(); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { EngineLog.Exception(error); }
    }
}
