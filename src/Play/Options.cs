using System.Globalization;
using Engine;
using Larkspur.Localisation;

namespace Play;

/// <summary>The command line options.</summary>
sealed record Options
{
    public const string Help = """
        Starts the game.

          --show ADDRESS         shows one template, and reloads it whenever a file of the content is saved;
                                 or plays one scene, such as stories/chapter-0/0-2, without touching your progress
          --level NUMBER         starts with this level, as a developer; nothing is saved
          --tap                  in that level, swaps tiles with two clicks instead of dragging
          --autoplay             lets the game play that level by itself
          --creator              opens the authoring tool for characters and styles, which edits the content
          --picture FILE         saves a PNG of what is on screen instead of opening a window
          --size WIDTHxHEIGHT    the size of that picture; 1280x720 by default
          --film COUNTxSECONDS   takes this many pictures, this far apart, and puts them side by side
          --exit-after SECONDS   quits after this time; with --picture, how long the game runs before the picture is taken
          --language NAME        switches to English, French, German, Italian or Spanish, and stays with it
          --content FOLDER       uses the content in this folder or at this https address
          --server ADDRESS       plays on a hosted server, with other people, instead of keeping everything on this device
          --debug-tools          shows the testers' buttons, and makes the server on this device accept them
          --check                checks all content, and lists each error with its file, line and fix
          --write-story-facts    updates what the server charges and pays for the story: content/server/story.json
          --write-manifest       lists the content's files in its manifest.json, for players who download them from the web
          --drawing MODE         opengl draws with the graphics card, even an emulated one; software does without
          --help                 shows this
        """;

    public string? Show { get; private set; }
    public int? Level { get; private set; }
    public bool Taps { get; private set; }
    public bool PlaysItself { get; private set; }
    public bool OpensCreator { get; private set; }
    public string? Picture { get; private set; }
    public int Width { get; private set; } = 1280;
    public int Height { get; private set; } = 720;
    public (int Count, float Seconds) Film { get; private set; } = (1, 0);
    public float? ExitAfter { get; private set; }
    public LocLanguages? Language { get; private set; }
    public string? Content { get; private set; }
    public string? Server { get; private set; }
    public bool HasDebugTools { get; private set; }
    public bool Checks { get; private set; }
    public bool WritesStoryFacts { get; private set; }
    public bool WritesManifest { get; private set; }
    public bool WantsHelp { get; private set; }
    public WindowDrawing Drawing { get; private set; }

    /// <summary>Whether the game starts as it does for players, instead of showing one part of it.</summary>
    public bool StartsGame => this is { Show: null, Level: null, OpensCreator: false };

    /// <exception cref="OptionException">An option is unknown, or has no valid value.</exception>
    public static Options Read(string[] arguments)
    {
        var options = new Options();
        for (int i = 0; i < arguments.Length; i++)
        {
            string option = arguments[i];
            string Value() => ++i < arguments.Length ? arguments[i] : throw new OptionException($"{option} needs a value.");
            switch (option)
            {
                case "--show": options.Show = Value(); break;
                case "--level": options.Level = ReadLevel(Value()); break;
                case "--tap": options.Taps = true; break;
                case "--autoplay": options.PlaysItself = true; break;
                case "--creator": options.OpensCreator = true; break;
                case "--film": options.Film = ReadFilm(Value()); break;
                case "--picture": options.Picture = Value(); break;
                case "--size": (options.Width, options.Height) = ReadSize(Value()); break;
                case "--exit-after": options.ExitAfter = ReadSeconds(Value()); break;
                case "--language": options.Language = ReadLanguage(Value()); break;
                case "--content": options.Content = Value(); break;
                case "--server": options.Server = Value(); break;
                case "--debug-tools": options.HasDebugTools = true; break;
                case "--check": options.Checks = true; break;
                case "--write-story-facts": options.WritesStoryFacts = true; break;
                case "--write-manifest": options.WritesManifest = true; break;
                case "--drawing": options.Drawing = ReadDrawing(Value()); break;
                case "--help" or "-h": options.WantsHelp = true; break;
                default: throw new OptionException($"There is no option {option}. Try --help.");
            }
        }
        return options;
    }

    static (int, int) ReadSize(string text)
    {
        var parts = text.Split('x');
        if (parts.Length == 2 && int.TryParse(parts[0], out int width) && int.TryParse(parts[1], out int height) && width is > 0 and <= 8192
            && height is > 0 and <= 8192)
            return (width, height);
        throw new OptionException($"\"{text}\" isn't a size: write, for example, --size 1920x1080.");
    }

    static int ReadLevel(string text) =>
        int.TryParse(text, out int level) && level > 0 ? level : throw new OptionException($"\"{text}\" isn't a level: write its number.");

    static (int, float) ReadFilm(string text)
    {
        var parts = text.Split('x');
        if (parts.Length == 2 && int.TryParse(parts[0], out int count) && count is > 0 and <= 200) return (count, ReadSeconds(parts[1]));
        throw new OptionException($"\"{text}\" isn't a film: write, for example, --film 12x0.05.");
    }

    static float ReadSeconds(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float seconds) && seconds >= 0
            ? seconds
            : throw new OptionException($"\"{text}\" isn't a number of seconds.");

    static LocLanguages ReadLanguage(string text) =>
        Enum.TryParse<LocLanguages>(text, ignoreCase: true, out var language) && Enum.IsDefined(language)
            ? language
            : throw new OptionException($"There is no language {text}. Choose from {string.Join(", ", Enum.GetNames<LocLanguages>())}.");

    static WindowDrawing ReadDrawing(string text) => text switch
    {
        "opengl" => WindowDrawing.OpenGl,
        "software" => WindowDrawing.Software,
        _ => throw new OptionException($"\"{text}\" isn't a drawing mode: write opengl or software."),
    };
}
