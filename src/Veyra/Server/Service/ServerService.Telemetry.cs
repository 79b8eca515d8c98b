using System.Text.RegularExpressions;
using Backend.Client;
using Larkspur.Events;
using Larkspur.Versioning;
using Veyra.Core;
using Veyra.Events;

namespace Veyra.Server;

// What is reported to the server: finished tasks and levels, and each error once.
public sealed partial class ServerService
{
    const string GameNamespace = "veyra";

    /// <summary>Hashes of the errors that have been sent since the record was last loaded.</summary>
    readonly HashSet<int> existingErrors = [];

    public bool BackendTelemetryEventLoggingDisabled { get; set; }

    static BackendLoggingSettings Logging => VeyraServerSettings.Settings.BackendLoggingSettings;

    public void DisableBackendTelemetryEventLogging() => BackendTelemetryEventLoggingDisabled = true;

    public void WriteTelemetryEvent(Dictionary<string, object?> data, string eventName, string group)
    {
        if (!BackendTelemetryEventLoggingDisabled) Send(new("custom." + group, eventName, data)).Forget();

        // A failure is logged in the same few words each time: it is an error too, and must be sent only once.
        static async Task Send(EventContents contents)
        {
            string? failure;
            try { failure = (await BackendServerAdapter.EventsAPI.WriteEventsAsync(contents)).Error?.Code.ToString(); }
            catch (HttpRequestException error) { failure = error.Message; }
            if (failure != null) EngineLog.Error($"Failed to write telemetry event: {failure}");
        }
    }

    void HookTelemetryEvents()
    {
        if (Logging.LogTaskComplete) EventManager.Listen<TaskCompletedEvent>(OnTaskCompleted, this);
        if (Logging.LogMatch3Complete) EventManager.Listen<LevelCompleteEvent>(OnLevelComplete, this);
    }

    void OnTaskCompleted(object sender, TaskCompletedEvent task) => WriteTelemetryEvent(new()
    {
        ["TaskId"] = task.TaskId,
        ["TaskIndex"] = task.TaskIndex,
        ["AvailableTaskIds"] = task.AvailableTaskIds,
        ["BonusTask"] = task.BonusTask,
        ["ChapterId"] = task.ChapterId,
        ["ScreenTime"] = task.ScreenTime,
    }, "Task_Completed", GameNamespace);

    void OnLevelComplete(object sender, LevelCompleteEvent level) => WriteTelemetryEvent(new()
    {
        ["CompleteState"] = level.CompleteState,
        ["AppliedBoosters"] = level.AppliedBoosters,
        ["ContinuesUsed"] = level.ContinuesUsed,
        ["CrownsEarned"] = level.CrownsEarned,
        ["IsEndlessMode"] = level.IsEndlessMode,
        ["EndlessIndex"] = level.EndlessIndex,
        ["EndlessRealLevelIndex"] = level.EndlessRealLevelIndex,
        ["TurnsRemaining"] = level.TurnsRemaining,
        ["TurnsTaken"] = level.TurnsTaken,
        ["TotalShuffles"] = level.TotalShuffles,
        ["LossAversionStreak"] = level.LossAversionStreak,
        ["LevelIndex"] = level.LevelIndex,
        ["GoalPiecesRemaining"] = level.GoalPiecesRemaining,
    }, "Match3_Level_Completed", GameNamespace);

    /// <summary>Runs on whichever thread has logged, so it only reads.</summary>
    static void Application_logMessageReceived(LogLine line)
    {
        if (line.Kind is not (LogKind.Error or LogKind.Exception) || !Ready || !VeyraServerSettings.SettingsLoaded) return;
        if (!CurrentBundleVersion.IsDebugBuild && !Logging.LogErrors || line.Stack.Contains(nameof(Application_logMessageReceived))) return;
        MainThread.Post(() => instance.OrNull()?.SendBackendErrorTelemtryEvent(line));
    }

    void SendBackendErrorTelemtryEvent(LogLine line)
    {
        if (BackendTelemetryEventLoggingDisabled || !existingErrors.Add(HashCode.Combine(line.Message, line.Stack))) return;
        string message = LogSecrets.Hide(line.Message);
        int most = Logging.ErrorMessageMaxLenth;
        WriteTelemetryEvent(new()
        {
            ["LogMessage"] = message.Length > most ? $"{message[..most]}... Truncated (Length: {message.Length})" : message,
            ["StackTrace"] = CompressStackTrace(PlainFrames(line.Stack), Logging.ErrorStacktraceMaxLength, Logging.ErrorStacktraceMaxLines),
            ["LogType"] = line.Kind,
            ["Version"] = CurrentBundleVersion.Version,
        }, $"{line.Kind}_Encountered", GameNamespace);
    }

    /// <summary>The top frames of a stack, each shortened to the last part of its namespace, its class and its method.</summary>
    /// <param name="stackTrace">A line for each frame: "Namespace.Class:Method(parameters)".</param>
    public static List<string> CompressStackTrace(string stackTrace, int maxLen, int maxLines)
    {
        var frames = stackTrace.Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries)
            .Where(frame => frame.LastIndexOf(':') is var colon
                && (colon < 0 || !frame.AsSpan(colon).Contains("Log", StringComparison.Ordinal)));
        List<string> lines = [];
        int room = maxLen;
        foreach (string frame in frames.Take(maxLines))
        {
            string line = ShortenTypeArguments(WithoutOuterNamespaces(Parentheses().Replace(frame, "").Trim()));
            lines.Add(line.Length > room ? line[..room] + "... Truncated" : line);
            room -= line.Length;
            if (room < 0) break;
        }
        return lines;
    }

    /// <summary>The runtime's frames in that form, without the log's own, and without files, which reveal the builder's folders.</summary>
    static string PlainFrames(string stack) => string.Join('\n', RuntimeFrame().Matches(stack)
        .Where(frame => frame.Groups["type"].Value is not ("System.Environment" or "Engine.EngineLog" or "Larkspur.Logging.Log"))
        .Select(frame => $"{frame.Groups["type"]}:{frame.Groups["method"]}"));

    static string WithoutOuterNamespaces(string frame)
    {
        for (int i = frame.Length - 1, depth = 0, dots = 0; i >= 0; i--)
        {
            if (frame[i] is ')' or '}' or '>') depth++;
            else if (frame[i] is '(' or '{' or '<') depth--;
            else if (frame[i] == '.' && depth == 0 && ++dots == 2) return frame[(i + 1)..];
        }
        return frame;
    }

    static string ShortenTypeArguments(string frame) => AngleBrackets().Replace(frame, group =>
    {
        var types = ShortenTypeArguments(group.Value[1..^1])
            .Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        return $"<{string.Join(',', types.Select(type => type[(type.LastIndexOf('.') + 1)..]))}>";
    });

    [GeneratedRegex(@"^\s*at (?<type>[^(]+?)\.(?<method>\.?[^.(]+)\(", RegexOptions.Multiline)]
    private static partial Regex RuntimeFrame();

    // Both match an outermost pair, including everything nested in it.
    [GeneratedRegex(@"\((?>[^()]+|(?<open>\()|(?<-open>\)))*(?(open)(?!))\)")]
    private static partial Regex Parentheses();

    [GeneratedRegex(@"<(?>[^<>]+|(?<open><)|(?<-open>>))*(?(open)(?!))>")]
    private static partial Regex AngleBrackets();
}
