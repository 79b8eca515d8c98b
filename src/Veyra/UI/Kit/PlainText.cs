using Larkspur.Localisation;

namespace Veyra.UI;

/// <summary>Words that come from outside the game, such as names and mail.</summary>
public static class PlainText
{
    /// <summary>What the server, which speaks English, puts behind the name of a neighbour who is no real player.</summary>
    const string NeighbourMark = " (story)";

    /// <summary>Another player's name, with a neighbour's mark in this player's language.</summary>
    public static string NameOf(string? name) => name?.EndsWith(NeighbourMark, StringComparison.Ordinal) == true
        ? LocManager.GetTextViaLocHashID(new LocStruct("Friend_Neighbour", [name[..^NeighbourMark.Length]]))
        : name ?? "";

    /// <summary>For labels that know tags, codes and places for other words: none of these is left.</summary>
    public static string Of(string? text) => string.Concat((text ?? "").Select(letter => letter switch
    {
        '<' => '‹',
        '>' => '›',
        '{' or '[' => '(',
        '}' or ']' => ')',
        _ => letter,
    }));
}
