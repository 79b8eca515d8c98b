using System.Globalization;
using Larkspur.GameFramework;
using Larkspur.UIPanels;
using Veyra.Server;

namespace Veyra.Core;

/// <summary>
/// Keeps the latest log lines, so that testers can bring them up with a secret sequence of taps and send them. If the settings
/// don't allow debug tools, it keeps nothing and ignores the taps.
/// </summary>
public sealed class DebugConsoleService : Component, IServiceStandard
{
    public const int MaxLogSize = 2048;

    /// <summary>Oldest first. The queue is also the lock, as lines come from any thread.</summary>
    readonly Queue<string> logs = new();

    public static string SavePath => Path.Combine(AppFolders.Data, "log.txt");

    public void InitEssentials() => EngineLog.Written += OnLogMessageReceived;

    public void InitFinal()
    {
        if (VeyraServerSettings.Settings.DebugToolsEnabled) return;
        EngineLog.Written -= OnLogMessageReceived;
        lock (logs)
        {
            logs.Clear();
            logs.TrimExcess();
        }
        Enabled = false;
    }

    protected override void OnDestroy() => EngineLog.Written -= OnLogMessageReceived;

    void OnLogMessageReceived(LogLine line)
    {
        string entry = string.Format(CultureInfo.InvariantCulture, "{0}: [{1:yyyy-M-d hh:mm:ss}] {2}\n{3}", line.Kind, Clock.LocalNow,
            line.Message, line.Stack);
        lock (logs)
        {
            logs.Enqueue(entry);
            while (logs.Count > MaxLogSize) logs.Dequeue();
        }
    }

    /// <summary>The taps that bring up the log: true for the left half of the screen.</summary>
    [Authored] bool[] shareDebugLogInputPattern = [];

    readonly TapCode code = new();

    protected override void Update()
    {
        if (code.WasEntered(shareDebugLogInputPattern)) ShareLogs();
    }

    // Desktops have no common way to share a file, so the game shows it, and where it is.

    /// <summary>Saves the log to a file, flags the player as a developer, and shows the file.</summary>
    public void ShareLogs()
    {
        FlagAsDevUser();
        string text;
        lock (logs) text = logs.Count > 0 ? string.Join('\n', logs) : "<No Logs>";
        text = LogSecrets.Hide(text);
        SafeFile.Write(SavePath, text);
        if (Service.TryGet<UIPanelService>().OrNull() is { } panels) panels.GetPanel<ILogViewer>().Show(SavePath, text);
        else Desktop.ShowFile(SavePath);
    }

    /// <summary>Only if the current settings allow it: knowing the sequence of taps proves nothing.</summary>
    static void FlagAsDevUser()
    {
        if (!VeyraServerSettings.SettingsLoaded || !VeyraServerSettings.Settings.DebugToolsEnabled) return;
        if (Service.TryGet<IServerService>() is not { } server) return;
        try
        {
            server.FlagAsDevUser().Forget();
            EngineLog.Info("Flagged as Dev User");
        }
        catch (Exception error) { EngineLog.Error($"Failed to flag as dev user: {error}"); }
    }
}

/// <summary>Shows a log to the player, who can pass it on.</summary>
public interface ILogViewer
{
    /// <param name="path">The file that holds the text.</param>
    void Show(string path, string text);
}
