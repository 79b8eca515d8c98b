using System.Globalization;
using System.Text;
using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// An expression with named variables in braces, such as "{score} &gt; 10 AND {won -b}": prepared once, then computed on
/// demand. The last result is kept while the values stay the same. A variable marked -b is false by default, any other 0.
/// It knows numbers, texts, truth values, arithmetic, comparisons, AND, OR and NOT.
/// </summary>
public sealed class BASICStatement
{
    /// <summary>Gives a variable's value, or null for its default.</summary>
    public delegate object? VariableFillDel(string _variable);

    /// <summary>A variable, with the text that stands before it in the expression.</summary>
    sealed class StatementVariable(string name, object defaultValue, string textBefore, bool isQuoted)
    {
        /// <summary>The author wrote it between quotes, as part of a text.</summary>
        public readonly bool IsQuoted = isQuoted;
        public readonly string Name = name, TextBefore = textBefore;
        public readonly object DefaultValue = defaultValue;
        public object? PreviousValue;
    }

    [Authored] string statement = "";
    readonly List<StatementVariable> variables = [];
    string textAfter = "";
    bool isPrepared, isValid;
    object? result;

    public BASICStatement() { }

    public BASICStatement(string? _statement, bool _process = false)
    {
        Statement = _statement;
        if (_process) Prepare();
    }

    public string? Statement
    {
        get => statement;
        set
        {
            statement = value ?? "";
            isPrepared = false;
        }
    }

    public bool IsValid
    {
        get
        {
            if (!isPrepared) Prepare();
            return isValid;
        }
    }

    /// <summary>Computes the value; false when the statement is invalid or the values don't fit it.</summary>
    public bool Evaluate(out object? _result, VariableFillDel? _variableFill = null)
    {
        _result = null;
        if (!IsValid) return false;
        bool changed = result is null;
        foreach (var variable in variables)
        {
            object value = _variableFill?.Invoke(variable.Name) ?? variable.DefaultValue;
            if (Equals(value, variable.PreviousValue)) continue;
            variable.PreviousValue = value;
            changed = true;
        }
        // A failed computation leaves no result behind, so that the same values aren't answered with an older one.
        if (changed && !TryCompute(variable => variable.PreviousValue!, out result)) return false;
        _result = result;
        return true;
    }

    /// <summary>As the untyped form; a value of another type gives false.</summary>
    public bool Evaluate<T>(out T? _result, VariableFillDel? _variableFill = null)
    {
        _result = default;
        if (!Evaluate(out object? value, _variableFill)) return false;
        if (value is not (null or T)) return false;
        _result = (T?)value;
        return true;
    }

    void Prepare()
    {
        isPrepared = true;
        isValid = false;
        result = null;
        variables.Clear();
        int at = 0;
        bool isQuoted = false;
        while (statement.IndexOf('{', at) is var open and >= 0)
        {
            int close = statement.IndexOf('}', open);
            if (close < 0) return;
            string[] parts = statement[(open + 1)..close].Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
            if (parts.Length == 0) return;
            object defaultValue = parts.Length > 1 && parts[1] == "-b" ? false : 0;
            isQuoted ^= statement[at..open].Count(c => c == '\'') % 2 != 0;
            variables.Add(new(parts[0], defaultValue, statement[at..open], isQuoted));
            at = close + 1;
        }
        textAfter = statement[at..];
        isValid = string.IsNullOrWhiteSpace(statement) || TryCompute(variable => variable.DefaultValue, out _);
    }

    bool TryCompute(Func<StatementVariable, object> valueOf, out object? computed)
    {
        computed = null;
        var expression = new StringBuilder();
        foreach (var variable in variables) expression.Append(variable.TextBefore).Append(Literal(valueOf(variable), variable.IsQuoted));
        expression.Append(textAfter);
        try
        {
            computed = Calculator.Compute(expression.ToString());
            return true;
        }
        catch (FormatException) { return false; }
    }

    /// <summary>A text stays a value whatever it holds.</summary>
    static string Literal(object value, bool isQuoted)
    {
        string text = value is IFormattable number ? number.ToString(null, CultureInfo.InvariantCulture) : value.ToString() ?? "";
        if (isQuoted) return text.Replace("'", "''");
        return value is string ? $"'{text.Replace("'", "''")}'" : text;
    }

    public override string ToString() => statement;
    public override int GetHashCode() => statement.GetHashCode();
    public override bool Equals(object? other) => ReferenceEquals(this, other);

    public static implicit operator bool(BASICStatement? _statement) => _statement is { IsValid: true };
    public static implicit operator BASICStatement(string _statement) => new(_statement);
}
