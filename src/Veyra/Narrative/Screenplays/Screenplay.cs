using Larkspur.Localisation;

namespace Veyra.StoryScenes;

/// <summary>
/// A scene as written, and its texts in all languages: see content/stories/README.md. The scene that is played, its task, and the
/// story's items and flags are all created from this.
/// </summary>
public sealed class Screenplay
{
    public const string Ending = ".scene", AllLabel = "NarrativeScenes";

    /// <summary>What to append to a scene's address to get its table in each language except English.</summary>
    public static readonly IReadOnlyDictionary<LocLanguages, string> TableEndings = new Dictionary<LocLanguages, string>
    {
        [LocLanguages.French] = ".fr", [LocLanguages.German] = ".de", [LocLanguages.Italian] = ".it", [LocLanguages.Spanish] = ".es",
    };

    internal static readonly string[] HeadKeywords =
        ["@title", "@about", "@cost", "@giver", "@room", "@after", "@either", "@bonus", "@chapter", "@question", "@summary", "@clue"];

    readonly Dictionary<LocLanguages, Dictionary<int, string>> translations = [];

    /// <summary>Reads a scene, and makes its texts available to all labels.</summary>
    /// <exception cref="ContentException">A line can't be read.</exception>
    public Screenplay(string address, string text)
    {
        Address = address;
        Name = address[(address.LastIndexOf('/') + 1)..];
        var statements = Statement.ReadAll(address + Ending, text);
        Head = [.. statements.TakeWhile(statement => HeadKeywords.Contains(statement.Keyword))];
        Body = statements[Head.Count..];
        foreach (var statement in statements.SelectMany(statement => statement.AndBelow))
        {
            if (statement.TextNumber is not { } number) continue;
            if (!Texts.TryAdd(number, statement))
                throw statement.Fault(
                    $"#{number} is already used in line {Texts[number].LineNumber}. Choose a number that the scene has never had.");
            LocManager.AddRow(IdOf(statement), language => TranslationsInto(language).GetValueOrDefault(number, statement.Text));
        }
    }

    public string Address { get; }

    public string Name { get; }

    /// <summary>What it says about its task; empty if it belongs to none.</summary>
    public List<Statement> Head { get; }

    public List<Statement> Body { get; }

    /// <summary>The statements that have a text, by its number.</summary>
    public Dictionary<int, Statement> Texts { get; } = [];

    /// <summary>All screenplays of the content, by name.</summary>
    public static List<Screenplay> LoadAll() =>
    [
        .. ContentCatalogue.FindLocationsAsync(AllLabel, typeof(Screenplay)).GetAwaiter().GetResult()
            .Select(found => ContentCatalogue.Load<Screenplay>(found.PrimaryKey))
            .OrderBy(play => play.Name, StringComparer.Ordinal),
    ];

    /// <summary>The statements of the body with a keyword, at any depth.</summary>
    public IEnumerable<Statement> FindAll(string keyword) =>
        Body.SelectMany(statement => statement.AndBelow).Where(found => found.Keyword == keyword);

    public LocID IdOf(Statement statement) => new(RowOf(statement));

    public NarrativeLocHandler HandlerOf(Statement statement) =>
        new() { selfDefinedLocId = RowOf(statement), selfDefinedStringValue = statement.Text };

    /// <summary>A language's table, loaded on first use; empty for English, or if there is none.</summary>
    public Dictionary<int, string> TranslationsInto(LocLanguages language)
    {
        if (translations.TryGetValue(language, out var texts)) return texts;
        translations[language] = texts = [];
        if (!TableEndings.TryGetValue(language, out string? ending) || !ContentCatalogue.Has<string>(Address + ending)) return texts;
        foreach (string row in ContentCatalogue.Load<string>(Address + ending).Split('\n'))
            if (row.TrimEnd().Split('\t') is [var number, var words] && int.TryParse(number, out int parsed)) texts[parsed] = words;
        return texts;
    }

    string RowOf(Statement statement) =>
        $"Story_{Name}_{statement.TextNumber ?? throw statement.Fault($"This needs a text: \"{statement.Wording}: words #7\".")}";
}

sealed class ScreenplayLoader() : ContentLoader<Screenplay>(Screenplay.Ending)
{
    protected override Screenplay Load(ContentFile file) => new(file.Address, file.ReadText());
}

sealed class SceneLoader() : ContentLoader<NarrativeGraph>(Screenplay.Ending)
{
    protected override NarrativeGraph Load(ContentFile file) => SceneBuilder.Build(ContentCatalogue.Load<Screenplay>(file.Address));
}
