using System.Net.NetworkInformation;
using System.Runtime.InteropServices;
using SDL;

namespace Engine;

/// <summary>Facts about the machine that the game runs on.</summary>
public static class Device
{
    static readonly Lock guard = new();
    static string? id, idFolder;
    static (string Language, string Country)? locale;

    /// <summary>Identifies this installation while its data folder lasts. It reveals nothing about the machine or its owner.</summary>
    public static string Id
    {
        get
        {
            lock (guard)
            {
                string folder = AppFolders.Data;
                if (idFolder != folder) (id, idFolder) = (ReadOrMakeId(Path.Combine(folder, "device-id")), folder);
                return id!;
            }
        }
    }

    public static int MemoryMegabytes { get; } = SDL3.SDL_GetSystemRAM();

    /// <summary>"Windows", "macOS" or "Linux".</summary>
    public static string Platform { get; } = OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "macOS" : "Linux";

    /// <summary>The operating system's name and version.</summary>
    public static string System => RuntimeInformation.OSDescription;

    /// <summary>The player's system language, as two or three lower-case letters: "en", "de". English if unknown.</summary>
    public static string Language => Locale.Language;

    /// <summary>The country in the player's system settings, as two capitals: "GB"; empty if unknown.</summary>
    public static string Country => Locale.Country;

    /// <summary>Whether there is any network at all; a server may still be out of reach.</summary>
    public static bool IsOnline => NetworkInterface.GetIsNetworkAvailable();

    static (string Language, string Country) Locale => locale ??= ReadLocale();

    static unsafe (string, string) ReadLocale()
    {
        int count;
        var preferred = SDL3.SDL_GetPreferredLocales(&count);
        if (preferred is null) return ("en", "");
        try
        {
            if (count == 0) return ("en", "");
            var first = preferred[0];
            return (Marshal.PtrToStringUTF8((nint)first->language) ?? "en", Marshal.PtrToStringUTF8((nint)first->country) ?? "");
        }
        finally { SDL3.SDL_free((nint)preferred); }
    }

    static string ReadOrMakeId(string path)
    {
        try
        {
            if (File.Exists(path) && Guid.TryParseExact(File.ReadAllText(path).Trim(), "N", out var known)) return known.ToString("N");
            string made = Guid.NewGuid().ToString("N");
            SafeFile.Write(path, made);
            return made;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"This device's id can't be kept in {path} ({error.Message}); it gets a new one at each start.");
            return Guid.NewGuid().ToString("N");
        }
    }
}
