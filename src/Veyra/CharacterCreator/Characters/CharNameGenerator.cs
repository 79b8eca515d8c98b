using System.Text.RegularExpressions;

namespace Veyra.CharacterCreator;

/// <summary>Names for a player who doesn't want to think of one.</summary>
public sealed class CharNameGenerator : SettingsAsset
{
    [Authored] string[] femaleNames = [], maleNames = [], surnames = [];

    public string GetRandomName(bool female) => Any(female ? femaleNames : maleNames);

    public string GetRandomSurname() => Any(surnames);

    static string Any(string[] names) => names[Chance.Range(0, names.Length)];
}

/// <summary>Words that nobody may use as a name. Only whole words count: a name that merely contains one is somebody's real name.</summary>
public sealed partial class RudeWords : SettingsAsset
{
    /// <summary>By language; all of them apply to every player.</summary>
    [Authored] Dictionary<string, string[]> words = [];

    public bool AreIn(string text) =>
        Word().Matches(text).Any(word => words.Values.Any(list => list.Contains(word.Value, StringComparer.OrdinalIgnoreCase)));

    [GeneratedRegex(@"\p{L}+")]
    private static partial Regex Word();
}
