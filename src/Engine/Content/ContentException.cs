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

    /// <summary>Further faults that were found in the same go.</summary>
    public IReadOnlyList<ContentException> Others { get; private init; } = [];

    /// <summary>The same fault with its place, unless it already names one.</summary>
    public ContentException At(string file, int line) => File is null ? new(Fault, file, line, InnerException) { Others = Others } : this;

    /// <summary>One exception for all faults of a file, so that they can be mended together.</summary>
    public static ContentException Of(IReadOnlyList<ContentException> faults) =>
        faults.Count == 1 ? faults[0] : new(faults[0].Fault, faults[0].File, faults[0].Line, faults[0]) { Others = [.. faults[0].Others, .. faults.Skip(1)] };
}
