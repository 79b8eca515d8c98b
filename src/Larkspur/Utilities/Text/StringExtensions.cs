using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace Larkspur.Utilities;

/// <summary>Checks and changes texts. Positions count UTF-16 code units.</summary>
public static class StringExtensions
{
    public static bool IsNullOrEmpty([NotNullWhen(false)] this string? _str) => string.IsNullOrEmpty(_str);

    public static bool ContainsChar(this string _str, char _character) => _str.Contains(_character);

    /// <summary>Removes each outermost span between two tag characters, including these. An unclosed span stays.</summary>
    public static string RemoveInsideTag(this string _str, char _openingTagCharacter, char _closingTagCharacter)
    {
        var result = new StringBuilder(_str);
        int depth = 0, start = -1;
        for (int i = 0; i < result.Length; i++)
        {
            if (result[i] == _openingTagCharacter)
            {
                if (++depth == 1) start = i;
            }
            else if (result[i] == _closingTagCharacter && start >= 0 && --depth == 0)
            {
                result.Remove(start, i - start + 1);
                i = start - 1;
            }
        }
        return result.ToString();
    }

    /// <summary>
    /// Replaces each span between two tag characters, including these, with what the function returns for its content; inner spans
    /// first. Inserted text isn't searched again.
    /// </summary>
    public static string ModifyTags(this string _str, char _openingTagCharacter, char _closingTagCharacter,
        Func<string, string> _modifyFunction)
    {
        var result = new StringBuilder(_str);
        var open = new Stack<int>();
        for (int i = 0; i < result.Length; i++)
        {
            if (result[i] == _openingTagCharacter) open.Push(i);
            else if (result[i] == _closingTagCharacter && open.TryPop(out int start))
            {
                string inserted = _modifyFunction(result.ToString(start + 1, i - start - 1));
                result.Remove(start, i - start + 1).Insert(start, inserted);
                i = start + inserted.Length - 1;
            }
        }
        return result.ToString();
    }

    /// <summary>The last position of a character that isn't between brackets, or the n-th last; -1 if there is none.</summary>
    /// <param name="_startingIndex">Where to begin; -1 means the end.</param>
    public static int FindLastIndexNotInsideTag(this string _str, char _findChar, string _openingTagCharacters,
        string _closingTagCharacters, int _startingIndex = -1, int _characterOccurances = 1)
    {
        int depth = 0, found = 0;
        for (int i = _startingIndex == -1 ? _str.Length - 1 : _startingIndex; i >= 0; i--)
        {
            if (_openingTagCharacters.Contains(_str[i])) depth++;
            if (_closingTagCharacters.Contains(_str[i])) depth--;
            if (depth == 0 && _str[i] == _findChar && ++found == _characterOccurances) return i;
        }
        return -1;
    }

    /// <summary>The value of a run of digits within a text.</summary>
    public static int ExtractInt(this string _str, int _startingPos, int _count)
    {
        int value = 0;
        for (int i = _startingPos; i < _startingPos + _count; i++)
        {
            if (_startingPos < 0 || i >= _str.Length) throw new Exception("Extracted sub-string is out of bounds!");
            if (_str[i] is < '0' or > '9') throw new Exception("Extracted sub-string is not a number!");
            value = unchecked(value * 10 + (_str[i] - '0'));
        }
        return value;
    }
}
