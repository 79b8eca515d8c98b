using System.Globalization;
using Larkspur.GameFramework;

namespace Veyra.Core;

/// <summary>
/// Keeps the latest lines of the log, so that a tester can send them: a secret sequence of taps brings them up. Where the
/// settings allow no debug tools it keeps nothing and hears nothing.
/// </summary>
public sealed partial class DebugConsoleService : Component, IServiceStandard
{
    public const int MaxLogSize = 2048;

    /// <summary>Oldest first. Lines come from any thread, so the queue is its own lock.</summary>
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

    void OnLogMessageReceived(LogLine _line)
    {
        string entry = string.Format(CultureInfo.InvariantCulture, "{0}: [{1:yyyy-M-d hh:mm:ss}] {2}\n{3}", _line.Kind, Clock.LocalNow, _line.Message, _line.Stack);
        lock (logs)
        {
            logs.Enqueue(entry);
            while (logs.Count > MaxLogSize) logs.Dequeue();
        }
    }
}
