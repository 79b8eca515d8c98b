using System.Text;

namespace Engine;

/// <summary>
/// Writes files atomically: a reader, or the next start after a power cut, finds either the old content or the new, never half of it.
/// </summary>
public static class SafeFile
{
    static readonly UTF8Encoding utf8 = new(encoderShouldEmitUTF8Identifier: false);
    static int writes;

    public static void Write(string path, string text) => Write(path, utf8.GetBytes(text));

    public static void Write(string path, ReadOnlySpan<byte> content) => Write(path, content, static (file, bytes) => file.Write(bytes));

    /// <summary>For content that is too large to assemble in memory first.</summary>
    public static void Write<T>(string path, T content, Action<Stream, T> write) where T : allows ref struct
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        string aside = $"{path}.{Environment.ProcessId}-{Interlocked.Increment(ref writes)}.new";
        try
        {
            using (var file = new FileStream(aside, FileMode.Create, FileAccess.ReadWrite, FileShare.None))
            {
                write(file, content);
                file.Flush(flushToDisk: true);
            }
            File.Move(aside, path, overwrite: true);
        }
        catch
        {
            File.Delete(aside);
            throw;
        }
    }

    /// <summary>Renames a file that can't be understood, so that it can be examined and nothing overwrites it.</summary>
    /// <returns>Its new path.</returns>
    public static string SetAside(string path)
    {
        string stem = $"{path}.damaged-{Clock.UtcNow:yyyyMMdd-HHmmss}", aside = stem;
        for (int i = 2; File.Exists(aside); i++) aside = $"{stem}-{i}";
        File.Move(path, aside);
        return aside;
    }
}
