using System.Diagnostics;
using SDL;

namespace Engine;

/// <summary>The player's desktop: its clipboard, web browser and folders.</summary>
public static class Desktop
{
    static string ownClipboard = "";

    /// <summary>Opens addresses in place of the desktop, so that tests can see them.</summary>
    public static Func<Uri, bool>? Opener { get; set; }

    /// <summary>The text on the clipboard. Without a window, the game uses a clipboard of its own.</summary>
    public static string Clipboard
    {
        get => HasWindows ? SDL3.SDL_GetClipboardText() ?? "" : ownClipboard;
        set
        {
            ownClipboard = value;
            if (HasWindows && !SDL3.SDL_SetClipboardText(value)) EngineLog.Warning($"The text could not be copied: {SDL3.SDL_GetError()}");
        }
    }

    /// <summary>Opens a web page or a new email in the player's own programs. Other kinds of address are refused.</summary>
    /// <returns>Whether the desktop accepted it.</returns>
    public static bool OpenLink(string address)
    {
        if (Uri.TryCreate(address, UriKind.Absolute, out var link) && link.Scheme is "http" or "https" or "mailto") return Open(link);
        EngineLog.Warning($"\"{address}\" was not opened: only http, https and mailto are.");
        return false;
    }

    /// <summary>Opens the folder that contains a file, and selects the file if the desktop can.</summary>
    public static bool ShowFile(string path)
    {
        string full = Path.GetFullPath(path);
        if (!File.Exists(full) && !Directory.Exists(full))
        {
            EngineLog.Warning($"{full} can't be shown: it doesn't exist.");
            return false;
        }
        if (Opener is null && OperatingSystem.IsWindows()) return Start("explorer.exe", $"/select,\"{full}\"");
        if (Opener is null && OperatingSystem.IsMacOS()) return Start("open", $"-R \"{full}\"");
        return Open(new Uri(Path.GetDirectoryName(full) ?? full));
    }

    static bool HasWindows => (SDL3.SDL_WasInit(SDL_InitFlags.SDL_INIT_VIDEO) & SDL_InitFlags.SDL_INIT_VIDEO) != 0;

    static bool Open(Uri address)
    {
        if (Opener is { } instead) return instead(address);
        if (SDL3.SDL_OpenURL(address.AbsoluteUri)) return true;
        EngineLog.Warning($"{address} could not be opened: {SDL3.SDL_GetError()}");
        return false;
    }

    static bool Start(string program, string arguments)
    {
        try
        {
            using var process = Process.Start(program, arguments);
            return true;
        }
        catch (System.ComponentModel.Win32Exception error)
        {
            EngineLog.Warning($"{program} could not be started: {error.Message}");
            return false;
        }
    }
}
