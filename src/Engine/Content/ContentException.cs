using System.Collections.Concurrent;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>A fault in authored content: what is wrong, where, and how to fix it.</summary>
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

    /// <summary>1 for the first line; 0 if unknown.</summary>
    public int Line { get; }

    /// <summary>Further faults found in the same pass.</summary>
    public IReadOnlyList<ContentException> Others { get; private init; } = [];

    /// <summary>Adds a place to this fault and those in <see cref="Others"/>, unless it already has one.</summary>
    public ContentException At(string file, int line) =>
        File is null ? new(Fault, file, line, InnerException) { Others = [.. Others.Select(other => other.At(file, line))] } : this;

    /// <summary>Combines all faults in a file into one exception, so that they can be fixed together.</summary>
    public static ContentException Of(IReadOnlyList<ContentException> faults) =>
        faults.Count == 1
            ? faults[0]
            : new(faults[0].Fault, faults[0].File, faults[0].Line, faults[0]) { Others = [.. faults[0].Others, .. faults.Skip(1)] };
}

/// <summary>Something that can be loaded: a file or part of one, with its loader.</summary>
sealed record ContentPlace(string Address, ContentEntry Entry, string Part, IContentLoader Loader);

/// <summary>Remembers where authored objects were written, while content is being checked.</summary>
static class ContentPlaces
{
    static ConditionalWeakTable<object, AuthoredNode>? places;
    static ConcurrentQueue<(object Value, AuthoredNode Place)> texts = [];

    /// <summary>Whether content is being checked.</summary>
    public static bool IsNoting => places != null;

    /// <summary>Values parsed from text that have a class of their own, such as the ids of table rows.</summary>
    public static IEnumerable<(object Value, AuthoredNode Place)> Texts => texts;

    public static void Begin() => places = [];

    public static void End() => (places, texts) = (null, []);

    public static void Note(object made, AuthoredNode place)
    {
        if (!made.GetType().IsValueType) places?.AddOrUpdate(made, place);
    }

    public static object? NoteText(object? value, AuthoredNode place)
    {
        if (IsNoting && value is not (null or string or Enum) && !value.GetType().IsPrimitive) texts.Enqueue((value, place));
        return value;
    }

    public static AuthoredNode? Of(object made) => places != null && places.TryGetValue(made, out var place) ? place : null;
}
