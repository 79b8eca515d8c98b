using System.Globalization;

namespace Larkspur.Utilities;

/// <summary>
/// Evaluates an expression of numbers, texts in single quotes and booleans with + − * / %, comparisons, AND, OR, NOT and brackets.
/// Keywords can be in any case; texts are compared exactly. Integers stay integers except in a division.
/// </summary>
/// <exception cref="FormatException">The expression is invalid, or its values don't fit together.</exception>
sealed class Calculator
{
    static readonly string[] comparisons = ["<=", ">=", "<>", "=", "<", ">"];

    readonly string text;
    int at;

    Calculator(string text) => this.text = text;

    public static object Compute(string expression)
    {
        var calculator = new Calculator(expression);
        object value = calculator.Or();
        if (calculator.Peek() != '\0') throw calculator.Fault("something follows the end");
        return value;
    }

    object Or()
    {
        object left = And();
        while (TakeWord("OR")) { object right = And(); left = Truth(left) | Truth(right); }
        return left;
    }

    object And()
    {
        object left = Not();
        while (TakeWord("AND")) { object right = Not(); left = Truth(left) & Truth(right); }
        return left;
    }

    object Not() => TakeWord("NOT") ? !Truth(Not()) : Comparison();

    object Comparison()
    {
        object left = Sum();
        string? sign = Array.Find(comparisons, Take);
        if (sign is null) return left;
        object right = Sum();
        // Values of different types are simply unequal; only ordering them makes no sense.
        bool isOrdered = left is string == right is string && left is not bool && right is not bool;
        if (!isOrdered && sign is ("=" or "<>")) return Equals(left, right) == (sign == "=");
        int order = left is string a && right is string b ? string.CompareOrdinal(a, b) : Number(left).CompareTo(Number(right));
        return sign switch
        {
            "=" => order == 0, "<>" => order != 0, "<" => order < 0, ">" => order > 0, "<=" => order <= 0, _ => order >= 0,
        };
    }

    object Sum()
    {
        object left = Product();
        while (true)
        {
            if (Take("+"))
            {
                object right = Product();
                left = left is string a && right is string b ? a + b : Combine(left, right, (x, y) => x + y);
            }
            else if (Take("-")) left = Combine(left, Product(), (x, y) => x - y);
            else return left;
        }
    }

    object Product()
    {
        object left = Value();
        while (true)
        {
            if (Take("*")) left = Combine(left, Value(), (x, y) => x * y);
            else if (Take("%")) left = Combine(left, Divisor(Value()), (x, y) => x % y);
            else if (Take("/")) left = Number(left) / Number(Divisor(Value()));
            else return left;
        }
    }

    object Value()
    {
        if (Take("-")) return Combine(0, Value(), (x, y) => x - y);
        if (Take("("))
        {
            object inner = Or();
            return Take(")") ? inner : throw Fault("a bracket is not closed");
        }
        if (Take("'")) return Text();
        if (TakeWord("TRUE")) return true;
        if (TakeWord("FALSE")) return false;
        int start = at;
        while (IsNumeral(at)) at++;
        if (at > start && at + 1 < text.Length && text[at] is ('E' or 'e') && (text[at + 1] is ('+' or '-') || IsNumeral(at + 1)))
            for (at += 2; IsNumeral(at);) at++;
        string digits = text[start..at];
        if (int.TryParse(digits, NumberStyles.None, CultureInfo.InvariantCulture, out int whole)) return whole;
        if (double.TryParse(digits, NumberStyles.Float, CultureInfo.InvariantCulture, out double real)) return real;
        throw Fault("a value is missing");
    }

    bool IsNumeral(int place) => place < text.Length && (char.IsAsciiDigit(text[place]) || text[place] == '.');

    /// <summary>A quote within a text is doubled.</summary>
    string Text()
    {
        int start = at;
        while (at < text.Length)
        {
            if (text[at++] != '\'') continue;
            if (at < text.Length && text[at] == '\'') { at++; continue; }
            return text[start..(at - 1)].Replace("''", "'");
        }
        throw Fault("a text is not closed");
    }

    static object Combine(object left, object right, Func<double, double, double> operation)
    {
        double value = operation(Number(left), Number(right));
        return left is int && right is int && value is >= int.MinValue and <= int.MaxValue ? (int)value : (object)value;
    }

    object Divisor(object value) => Number(value) != 0 ? value : throw Fault("a division by zero");

    static double Number(object value) =>
        value switch { int whole => whole, double real => real, _ => throw new FormatException($"{value} is no number") };

    static bool Truth(object value) => value as bool? ?? throw new FormatException($"{value} is no truth value");

    char Peek()
    {
        while (at < text.Length && char.IsWhiteSpace(text[at])) at++;
        return at < text.Length ? text[at] : '\0';
    }

    bool Take(string sign)
    {
        Peek();
        if (string.CompareOrdinal(text, at, sign, 0, sign.Length) != 0) return false;
        at += sign.Length;
        return true;
    }

    bool TakeWord(string word)
    {
        Peek();
        int end = at + word.Length;
        if (string.Compare(text, at, word, 0, word.Length, StringComparison.OrdinalIgnoreCase) != 0) return false;
        if (end < text.Length && char.IsLetterOrDigit(text[end])) return false;
        at = end;
        return true;
    }

    FormatException Fault(string what) => new($"\"{text}\" can't be computed: {what} at place {at + 1}");
}
