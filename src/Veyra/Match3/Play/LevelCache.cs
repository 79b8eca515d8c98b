using Larkspur.Logging;
using Veyra.Server;

namespace Veyra.Match3;

/// <summary>Levels from the server, kept on this device. None ever expires: a new version of a level needs a new path.</summary>
public static class LevelCache
{
    const string Folder = "LevelCache", Ending = ".m3Cache", LogTag = nameof(Match3LevelService);

    public static bool Has(string path) => File.Exists(FileOf(path));

    /// <summary>The bytes of a level, from this device or else from the server. A cache that fails is only logged.</summary>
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

    /// <summary>Deletes a file that is no level, so that it is fetched again.</summary>
    public static void Forget(string path)
    {
        if (Has(path)) OnDisk(() => File.Delete(FileOf(path)!));
    }

    /// <summary>Null for a path that would lead out of the folder.</summary>
    static string? FileOf(string path)
    {
        if (path.Contains('\0')) return null;
        string folder = Path.GetFullPath(Path.Combine(AppFolders.Data, Folder)) + Path.DirectorySeparatorChar;
        string file = Path.GetFullPath(Path.Combine(folder, path + Ending));
        return file.StartsWith(folder, StringComparison.Ordinal) ? file : null;
    }

    // The address may hold a secret, and is never logged.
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
