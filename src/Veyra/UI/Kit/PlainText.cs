using Larkspur.Localisation;

namespace Veyra.UI;

/// <summary>Text from outside the game, such as names and letters.</summary>
public static class PlainText
{
    /// <summary>What the server appends, in English, to the name of a neighbour who isn't a real player.</summary>
    const string NeighbourMark = " (story)";

    /// <summary>Another player's name, with a neighbour's mark in this player's language.</summary>
    public static string NameOf(string? name) => name?.EndsWith(NeighbourMark, StringComparison.Ordinal) == true
        ? LocManager.GetTextViaLocHashID(new LocStruct("Friend_Neighbour", [name[..^NeighbourMark.Length]]))
        : name ?? "";

    /// <summary>For labels that support tags, codes and placeholders: replaces the brackets that mark them.</summary>
    public static string Of(string? text) => string.Concat((text ?? "").Select(letter => letter switch
    {
        '<' => '‹',
        '>' => '›',
        '{' or '[' => '(',
        '}' or ']' => ')',
        _ => letter,
    }));
}
