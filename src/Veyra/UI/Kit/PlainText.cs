namespace Veyra.UI;

/// <summary>Words that come from outside the game, such as names and mail.</summary>
public static class PlainText
{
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
