namespace Engine;

/// <summary>A fault in authored content: what is wrong, where, and how to mend it.</summary>
public sealed class ContentException : Exception
{
    public ContentException(string fault, string? file = null, int line = 0, Exception? cause = null)
        : base(file is null ? fault : line > 0 ? $"{file}({line}): {fault}" : $"{file}: {fault}", cause)
    {
        Fault = fault;
        File = file;
        Line = line;
    }

    public string Fault { get; }
    public string? File { get; }

    /// <summary>Counted from 1; 0 when unknown.</summary>
    public int Line { get; }

    /// <summary>The same fault with its place, unless it already names one.</summary>
    public ContentException At(string file, int line) => File is null ? new(Fault, file, line, this) : this;
}
