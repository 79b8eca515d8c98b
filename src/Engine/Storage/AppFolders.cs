namespace Engine;

/// <summary>
/// The folders for the program's files on this device. Unless others are chosen, they are temporary and last only as long as the run, so
/// that tests and tools leave the player's data alone.
/// </summary>
public static class AppFolders
{
    static readonly Lock guard = new();
    static string? data, cache, pictures, temporary;

    static AppFolders() => AppDomain.CurrentDomain.ProcessExit += (_, _) => DropTemporary();

    /// <summary>For what has to last: preferences and saved games. The folder exists.</summary>
    public static string Data { get { lock (guard) return Existing(data ?? Path.Combine(Temporary(), "data")); } }

    /// <summary>For what can be created or downloaded again. The folder exists.</summary>
    public static string Cache { get { lock (guard) return Existing(cache ?? Path.Combine(Temporary(), "cache")); } }

    /// <summary>For photos: among the player's own pictures, or else with the data. The folder may not exist yet.</summary>
    public static string Pictures { get { lock (guard) return pictures ?? Path.Combine(Data, "Pictures"); } }

    /// <summary>Uses the system's standard folders for the player's programs, and in them a folder for the named program.</summary>
    public static void UseDeviceFolders(string program)
    {
        string home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        string local = Environment.GetFolderPath(
            Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);
        if (local.Length == 0) local = Path.Combine(home.Length > 0 ? home : AppContext.BaseDirectory, ".local", "share");
        string unixCaches = Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is { Length: > 0 } named
            ? named
            : Path.Combine(home, ".cache");
        string caches = OperatingSystem.IsWindows() ? Path.Combine(local, program, "Cache")
            : OperatingSystem.IsMacOS() ? Path.Combine(home, "Library", "Caches", program)
            : Path.Combine(unixCaches, program);
        Use(Path.Combine(local, program), caches);
        string own = Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify);
        lock (guard) pictures = own.Length > 0 ? Path.Combine(own, program) : null;
    }

    /// <summary>Uses these folders; null restores the temporary ones.</summary>
    public static void Use(string? dataFolder, string? cacheFolder)
    {
        lock (guard) (data, cache, pictures) = (dataFolder, cacheFolder, null);
        Preferences.Forget();
    }

    /// <summary>Deletes the temporary folders of this run; chosen folders stay as they are.</summary>
    internal static void DropTemporary()
    {
        lock (guard)
        {
            if (temporary is null) return;
            try { Directory.Delete(temporary, recursive: true); }
            catch (IOException) { }                     // still in use; the system clears its temporary files
            catch (UnauthorizedAccessException) { }
            temporary = null;
        }
    }

    static string Temporary() => temporary ??= Directory.CreateTempSubdirectory("game-").FullName;

    /// <summary>If the folder can't be created, whatever writes there fails later, and can tell the player in a window.</summary>
    static string Existing(string folder)
    {
        try { return Directory.CreateDirectory(folder).FullName; }
        catch (Exception refusal) when (refusal is IOException or UnauthorizedAccessException) { return Path.GetFullPath(folder); }
    }
}
