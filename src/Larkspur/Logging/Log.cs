using Engine;

namespace Larkspur.Logging;

/// <summary>Writes lines of the form "Severity: Category@ message" and drops those below a threshold. Any thread may log.</summary>
public static class Log
{
    [Flags]
    public enum Severity { Trace = 1, Debug = 2, Info = 4, Warning = 8, Error = 16, Fatal = 32, Exception = 64 }

    public const string LogLevelTraceDefine = "LARKSPUR_LOG_LEVEL_TRACE";
    public const string LogLevelDebugDefine = "LARKSPUR_LOG_LEVEL_DEBUG";
    public const string LogLevelInfoDefine = "LARKSPUR_LOG_LEVEL_INFO";
    public const string LogLevelWarningDefine = "LARKSPUR_LOG_LEVEL_WARNING";
    public const string LogLevelErrorDefine = "LARKSPUR_LOG_LEVEL_ERROR";

    /// <summary>Lines of a lower severity are dropped; exceptions never are.</summary>
    public static Severity LogLevel { get; set; } = Severity.Trace;

    [ProgramLoad]
    static void InitLogLevel() => LogLevel = Severity.Trace;

    public static void Trace(string _message) => Write(Severity.Trace, _message);
    public static void Trace(string _category, string _message) => Write(Severity.Trace, _category, _message);
    public static void Debug(string _message) => Write(Severity.Debug, _message);
    public static void Debug(string _category, string _message) => Write(Severity.Debug, _category, _message);
    public static void Info(string _message) => Write(Severity.Info, _message);
    public static void Info(string _category, string _message) => Write(Severity.Info, _category, _message);
    public static void Warning(string _message) => Write(Severity.Warning, _message);
    public static void Warning(string _category, string _message) => Write(Severity.Warning, _category, _message);
    public static void Error(string _message) => Write(Severity.Error, _message);
    public static void Error(string _category, string _message) => Write(Severity.Error, _category, _message);
    public static void Fatal(string _message) => Write(Severity.Fatal, _message);
    public static void Fatal(string _category, string _message) => Write(Severity.Fatal, _category, _message);

    public static void TaskStart(Severity _severity, string _taskId) => Write(_severity, "#Start " + _taskId);
    public static void TaskStart(Severity _severity, string _category, string _taskId) => Write(_severity, _category, "#Start " + _taskId);
    public static void TaskComplete(Severity _severity, string _taskId) => Write(_severity, "#Finished " + _taskId);
    public static void TaskComplete(Severity _severity, string _category, string _taskId) =>
        Write(_severity, _category, "#Finished " + _taskId);

    public static void Exception(Exception _exception) => EngineLog.Exception(_exception);
    public static void Exception(string _category, Exception _exception) =>
        EngineLog.Error($"{Severity.Exception}: {_category}@ {_exception.Message}");

    // The threshold is checked before anything is formatted, so that dropped lines cost next to nothing.
    static void Write(Severity severity, string message)
    {
        if (severity >= LogLevel) Send(severity, $"{severity}: {message}");
    }

    static void Write(Severity severity, string category, string message)
    {
        if (severity >= LogLevel) Send(severity, $"{severity}: {category}@ {message}");
    }

    static void Send(Severity severity, string line)
    {
        switch (severity)
        {
            case Severity.Trace or Severity.Debug or Severity.Info: EngineLog.Info(line); break;
            case Severity.Warning: EngineLog.Warning(line); break;
            default: EngineLog.Error(line); break;
        }
    }
}
