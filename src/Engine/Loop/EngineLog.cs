namespace Engine;

/// <summary>
/// Where everything reports what happened. Lines may come from any thread; listeners hear them on that thread and guard
/// themselves.
/// </summary>
public static class EngineLog
{
    /// <summary>Hears every line. A listener that fails is left out of that line.</summary>
    public static event Action<LogLine>? Written;

    /// <summary>Whether lines also go to the terminal.</summary>
    public static bool WritesToTerminal { get; set; } = true;

    public static void Info(string message, object? context = null) => Write(new(LogKind.Info, message, "", context));
    public static void Warning(string message, object? context = null) => Write(new(LogKind.Warning, message, "", context));
    public static void Error(string message, object? context = null) => Write(new(LogKind.Error, message, Environment.StackTrace, context));
    public static void Exception(Exception error, object? context = null)
    {
        if (error is AggregateException { InnerExceptions: [var only] }) error = only;
        // A fault of content names its place and cure; where the program found it helps nobody.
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

    /// <summary>The game goes on when its terminal has been closed, or the disk is full to which that was led.</summary>
    static void Print(TextWriter terminal, string text)
    {
        try { terminal.WriteLine(text); }
        catch (IOException) { }
    }
}

public enum LogKind { Info, Warning, Error, Exception }

/// <summary>One message of the log.</summary>
/// <param name="Stack">
/// Where it came from; empty for information, warnings and faults of content, which name their place themselves.
/// </param>
/// <param name="Context">The object that the message is about, if any.</param>
public sealed record LogLine(LogKind Kind, string Message, string Stack, object? Context);
