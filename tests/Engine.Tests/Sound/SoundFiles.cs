using System.Text;

namespace Engine.Tests.Sound;

/// <summary>Recipes for tests: the game's own, and small ones written in place.</summary>
static class SoundFiles
{
    public static readonly string ContentFolder = Path.Combine(FindRoot(), "content");

    public static ContentFile Own(string name) => new(name, name, "", () => File.ReadAllBytes(Path.Combine(ContentFolder, "sounds", name)));

    public static IEnumerable<SoundRecipes> OwnEffects() => Directory.GetFiles(Path.Combine(ContentFolder, "sounds", "effects"))
        .Order().Select(file => new SoundRecipes(Own($"effects/{Path.GetFileName(file)}")));

    public static SoundBook OwnBook() => new([.. OwnEffects().Select(file => file.Root)]);

    public static SoundBook Book(string json) => new(Node(json));

    public static RecipeNode Node(string json) => RecipeNode.Parse(new("test", "test.json", "", () => Encoding.UTF8.GetBytes(json)));

    static string FindRoot()
    {
        string at = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(at, "Veyra.slnx"))) at = Path.GetDirectoryName(at)!;
        return at;
    }
}
