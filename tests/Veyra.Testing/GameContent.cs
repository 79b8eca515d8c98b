using System.Diagnostics.CodeAnalysis;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Veyra.Tests;

/// <summary>The game's own content folder, opened once for all tests that only read it.</summary>
static class GameContent
{
    static readonly Lazy<string> folder = new(Open);

    public static string Folder => folder.Value;

    public static T Load<T>(string address) where T : class
    {
        _ = Folder;
        return ContentCatalogue.Load<T>(address);
    }

    /// <summary>The distinct matches of a pattern's first group in the game's code and templates.</summary>
    public static HashSet<string> FindInSources([StringSyntax(StringSyntaxAttribute.Regex)] string pattern)
    {
        var code = Directory.EnumerateFiles(Path.Combine(Folder, "../src/Veyra"), "*.cs", SearchOption.AllDirectories);
        var files = code.Concat(Directory.EnumerateFiles(Folder, "*.xml", SearchOption.AllDirectories));
        return [.. files.SelectMany(file => Regex.Matches(File.ReadAllText(file), pattern)).Select(found => found.Groups[1].Value)];
    }

    /// <summary>A copy that a test may change, and has to delete.</summary>
    public static string Copy()
    {
        string copy = Directory.CreateTempSubdirectory("content-").FullName;
        foreach (string file in Directory.EnumerateFiles(Folder, "*", SearchOption.AllDirectories))
        {
            string place = Path.Combine(copy, Path.GetRelativePath(Folder, file));
            Directory.CreateDirectory(Path.GetDirectoryName(place)!);
            File.Copy(file, place);
        }
        return copy;
    }

    static string Open()
    {
        TypeCatalogue.Load(typeof(Larkspur.Events.EventManager).Assembly, typeof(Veyra.Match3.Match3Level).Assembly);
        string at = Path.GetDirectoryName(Assembly.GetExecutingAssembly().Location)!;
        while (!File.Exists(Path.Combine(at, "Veyra.slnx"))) at = Path.GetDirectoryName(at)!;
        string content = Path.Combine(at, "content");
        ContentCatalogue.Open(content);
        return content;
    }
}
