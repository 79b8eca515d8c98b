using Larkspur.GameFramework;
using Larkspur.UIPanels;

namespace Veyra.Core;

// A desktop has no common way to hand a file on, so the game shows it, and where it lies.
public sealed partial class DebugConsoleService
{
    /// <summary>Writes down what was kept, marks the player as a developer, and shows the file.</summary>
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

    /// <summary>Only while the settings in force allow it: the sequence of taps alone is no proof.</summary>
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
