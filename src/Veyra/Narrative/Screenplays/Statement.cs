using System.Globalization;
using System.Text.RegularExpressions;

namespace Veyra.StoryScenes;

/// <summary>One line of a screenplay, split into its parts, with the lines that are indented below it.</summary>
public sealed partial class Statement
{
    public const string Line = "", Answer = "*", Label = "==";

    const int Indent = 2;

    /// <summary>Code that follows a scene recurses with each line and block: too many would overflow the stack.</summary>
    const int MostLines = 2000, DeepestBlock = 32;

    Statement(string file, int lineNumber, string written)
    {
        (File, LineNumber) = (file, lineNumber);
        var numbered = TextId().Match(written);
        if (numbered.Success) (TextNumber, written) = (WholeNumber(numbered.Groups[1].Value), written[..numbered.Index]);
        Keyword = KeywordPattern().Match(written).Value;
        string rest = written[Keyword.Length..].Trim();
        if (Keyword == Answer)
        {
            int close = rest.StartsWith('(') ? rest.IndexOf(')') + 1 : 0;
            (rest, Text) = (rest[..close], rest[close..].Trim());
        }
        else if (TextColon().Match(rest) is { Success: true } colon) (rest, Text) = (rest[..colon.Index], rest[(colon.Index + 1)..].Trim());

        if (Text.Length > 0 && TextNumber is null) throw Fault("A text must end with a number of its own, such as #7.");
        if (Text.Length == 0 && TextNumber != null) throw Fault("A number needs a text before it. A line reads \"Name (Mood): words #7\".");
        Wording = $"{Keyword} {rest}".Trim();
        int open = rest.EndsWith(')') ? rest.IndexOf('(') : -1;
        Subject = (open < 0 ? rest : rest[..open]).Trim();
        Directions = open < 0 ? [] : SplitList(rest[(open + 1)..^1]);
    }

    public string File { get; }

    public int LineNumber { get; }

    /// <summary>"@place", or <see cref="Line"/>, <see cref="Answer"/> or <see cref="Label"/>.</summary>
    public string Keyword { get; }

    /// <summary>The part between the keyword and the brackets or the text, such as the speaker or the place.</summary>
    public string Subject { get; }

    /// <summary>The parts in brackets.</summary>
    public string[] Directions { get; }

    /// <summary>In English; empty when the statement has none.</summary>
    public string Text { get; } = "";

    public int? TextNumber { get; }

    /// <summary>Everything except the text.</summary>
    public string Wording { get; }

    public List<Statement> Block { get; } = [];

    public string[] Words => Subject.Split(' ', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>This statement and all below it, in the order of the page.</summary>
    public IEnumerable<Statement> AndBelow => Block.SelectMany(inner => inner.AndBelow).Prepend(this);

    /// <summary>Reads the top-level statements of a file.</summary>
    public static List<Statement> ReadAll(string file, string text)
    {
        List<List<Statement>> blocks = [[]];
        foreach (var (index, line) in text.Split('\n').Index())
        {
            string written = line.Trim();
            if (written.Length == 0 || written.StartsWith("//")) continue;
            int blanks = line.Length - line.TrimStart(' ').Length, depth = blanks / Indent;
            if (blanks % Indent != 0 || depth >= blocks.Count || line[blanks] == '\t')
                throw new ContentException("Indent a line by two more spaces than the statement that it belongs to.", file, index + 1);
            if (index >= MostLines || depth > DeepestBlock)
                throw new ContentException($"A scene can have up to {MostLines} lines, and blocks nested {DeepestBlock} deep.",
                    file, index + 1);
            var statement = new Statement(file, index + 1, written);
            blocks[depth].Add(statement);
            blocks.RemoveRange(depth + 1, blocks.Count - depth - 1);
            blocks.Add(statement.Block);
        }
        return blocks[0];
    }

    public static string[] SplitList(string list) =>
        list.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    public ContentException Fault(string fault) => new(fault, File, LineNumber);

    /// <param name="kind">What was expected, with its article: "a mood".</param>
    public ContentException Unknown(string name, string kind, IEnumerable<string> known) =>
        Fault($"\"{name}\" is not {kind}.{NearestName.Suggest(name, known)}");

    /// <summary>An error for a statement that doesn't match any of these examples.</summary>
    public ContentException Unlike(params string[] examples) =>
        Fault($"Write it like {string.Join(" or ", examples.Select(e => $"\"{e}\""))}.");

    public string OneOf(string name, string kind, IReadOnlyCollection<string> known) =>
        known.Contains(name) ? name : throw Unknown(name, kind, known);

    public T Member<T>(string name, string kind) where T : struct, Enum => Enum.Parse<T>(OneOf(name, kind, Enum.GetNames<T>()));

    public int WholeNumber(string word) =>
        int.TryParse(word, CultureInfo.InvariantCulture, out int number) ? number : throw Fault($"\"{word}\" is not a whole number.");

    public float Number(string word) =>
        float.TryParse(word, CultureInfo.InvariantCulture, out float number) ? number : throw Fault($"\"{word}\" is not a number.");

    /// <summary>A name chosen by the author: of a flag, a variable, an item or a label.</summary>
    public string OwnName(string word) =>
        OwnNamePattern().IsMatch(word) ? word : throw Fault($"\"{word}\" can't be a name: use lower case letters, digits and _.");

    [GeneratedRegex(@"\s#(\d+)$")]
    private static partial Regex TextId();

    [GeneratedRegex(@"^(@\w*|\*|==)?")]
    private static partial Regex KeywordPattern();

    /// <summary>The colon in a time of day doesn't start a text.</summary>
    [GeneratedRegex(@":(\s|$)")]
    private static partial Regex TextColon();

    [GeneratedRegex("^[a-z0-9_]+$")]
    private static partial Regex OwnNamePattern();
}
