using System.Collections.Concurrent;

namespace Veyra.Analytics;

/// <summary>A file written line by line, off the main thread. When it is full, a new one is started and the last one kept.</summary>
sealed class AnalyticsFile(string path, long fullAtBytes = 5 * 1024 * 1024)
{
    readonly ConcurrentQueue<Func<string>> waiting = [];
    readonly Lock writing = new();
    bool hasWarned;

    public string OldPath => Path.ChangeExtension(path, ".old" + Path.GetExtension(path));

    /// <param name="describe">Returns the line; also called off the main thread.</param>
    public void Append(Func<string> describe)
    {
        waiting.Enqueue(describe);
        Background.Run(WriteWaitingLines).Forget();
    }

    public void WriteWaitingLines()
    {
        lock (writing)
        {
            var lines = new List<string>();
            while (waiting.TryDequeue(out var describe))
            {
                try { lines.Add(describe()); }
                catch (Exception error) { EngineLog.Warning($"Analytics couldn't note an event: {error.Message}"); }
            }
            if (lines.Count > 0) Write(lines);
        }
    }

    void Write(List<string> lines)
    {
        try
        {
            if (new FileInfo(path) is { Exists: true } file && file.Length >= fullAtBytes) File.Move(path, OldPath, overwrite: true);
            File.AppendAllLines(path, lines);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // These lines are lost, and that is no reason to trouble the player.
            if (!hasWarned) EngineLog.Warning($"Analytics can't be noted in {path}: {error.Message}");
            hasWarned = true;
        }
    }
}
