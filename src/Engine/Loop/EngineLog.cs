namespace Engine;

/// <summary>The engine's log. Lines may come from any thread; listeners are called on that thread and must be thread-safe.</summary>
public static class EngineLog
{
    /// <summary>Raised for every line. A listener that throws doesn't stop the others.</summary>
    public static event Action<LogLine>? Written;

    /// <summary>Whether lines also go to the terminal.</summary>
    public static bool WritesToTerminal { get; set; } = true;

    public static void Info(string message, object? context = null) => Write(new(LogKind.Info, message, "", context));
    public static void Warning(string message, object? context = null) => Write(new(LogKind.Warning, message, "", context));
    public static void Error(string message, object? context = null) => Write(new(LogKind.Error, message, Environment.StackTrace, context));
    public static void Exception(Exception error, object? context = null)
    {
        if (error is AggregateException { InnerExceptions: [var only] }) error = only;
        // A content fault names its own place and fix; a call stack would help nobody.
        Write(error is ContentException ? new(LogKind.Exception, error.Message, "", context)
            : new(LogKind.Exception, $"{error.GetType().Name}: {error.Message}", error.ToString(), context));
    }

    static void Write(LogLine line)
    {
        if (WritesToTerminal)
            Print(line.Kind is LogKind.Info ? Console.Out : Console.Error, line.Kind switch
            {
                LogKind.Info => line.Message,
                LogKind.Warning => $"Warning: {line.Message}",
                LogKind.Exception when line.Stack.Length > 0 => $"{line.Message}\n{line.Stack}",
                _ => $"Error: {line.Message}",
            });
        foreach (var listener in Written?.GetInvocationList() ?? [])
        {
            try { ((Action<LogLine>)listener)(line); }
            catch (Exception error) { Print(Console.Error, $"A listener of the log failed: {error}"); }
        }
    }

    /// <summary>The game continues if its terminal was closed, or its output goes to a full disk.</summary>
    static void Print(TextWriter terminal, string text)
    {
        try { terminal.WriteLine(text); }
        catch (IOException) { }
    }
}

public enum LogKind { Info, Warning, Error, Exception }

/// <summary>A log message.</summary>
/// <param name="Stack">The call stack; empty for information, warnings and content faults, which name their own place.</param>
/// <param name="Context">The object that the message is about, if any.</param>
public sealed record LogLine(LogKind Kind, string Message, string Stack, object? Context);
