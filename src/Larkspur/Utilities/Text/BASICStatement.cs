using System.Globalization;
using System.Text;
using Engine;

namespace Larkspur.Utilities;

/// <summary>
/// An expression with named variables in braces, such as "{score} &gt; 10 AND {won -b}", which is prepared once and evaluated on
/// demand. The last result is cached while the values stay the same. Variables marked -b default to false, all others to 0.
/// Supports numbers, texts, booleans, arithmetic, comparisons, AND, OR and NOT.
/// </summary>
public sealed class BASICStatement
{
    /// <summary>Returns a variable's value, or null for its default.</summary>
    public delegate object? VariableFillDel(string _variable);

    sealed class StatementVariable(string name, object defaultValue, bool isQuoted)
    {
        public readonly string name = name;
        public readonly object defaultValue = defaultValue;

        /// <summary>Whether the variable is in quotes, as part of a text.</summary>
        public readonly bool isQuoted = isQuoted;

        /// <summary>The value in the last evaluation.</summary>
        public object? previousValue;
    }

    const char SEGMENT_DELIMINATOR = ' ';

    [Authored] string statement = "";
    bool cacheValid, isValid;

    /// <summary>The statement as a format: "{0}" stands for the first variable, and so on.</summary>
    string evaluationStatement = "";

    StatementVariable[] variables = [];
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
            cacheValid = false;
        }
    }

    public bool IsValid
    {
        get
        {
            if (!cacheValid) Prepare();
            return isValid;
        }
    }

    /// <summary>Evaluates the statement; false if it is invalid or the values don't fit it.</summary>
    public bool Evaluate(out object? _result, VariableFillDel? _variableFill = null)
    {
        _result = null;
        if (!IsValid) return false;
        bool changed = result is null;
        foreach (var variable in variables)
        {
            object value = _variableFill?.Invoke(variable.name) ?? variable.defaultValue;
            if (Equals(value, variable.previousValue)) continue;
            variable.previousValue = value;
            changed = true;
        }
        // A failed evaluation leaves no result, so that the next one doesn't return an outdated result for the same values.
        if (changed && !TryCompute(variable => variable.previousValue!, out result)) return false;
        _result = result;
        return true;
    }

    /// <summary>Like the untyped version, but also false if the value has another type.</summary>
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
        cacheValid = true;
        isValid = false;
        result = null;
        var found = new List<StatementVariable>();
        var format = new StringBuilder();
        int at = 0;
        bool isQuoted = false;
        while (statement.IndexOf('{', at) is var open and >= 0)
        {
            int close = statement.IndexOf('}', open);
            if (close < 0) return;
            string[] parts = statement[(open + 1)..close].Split(SEGMENT_DELIMINATOR,
                StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
            if (parts.Length == 0) return;
            string before = statement[at..open];
            isQuoted ^= before.Count(c => c == '\'') % 2 != 0;
            format.Append(Verbatim(before)).Append('{').Append(found.Count).Append('}');
            found.Add(new(parts[0], parts.Length > 1 && parts[1] == "-b" ? false : 0, isQuoted));
            at = close + 1;
        }
        evaluationStatement = format.Append(Verbatim(statement[at..])).ToString();
        variables = [.. found];
        isValid = string.IsNullOrWhiteSpace(statement) || TryCompute(variable => variable.defaultValue, out _);
    }

    static string Verbatim(string text) => text.Replace("}", "}}");

    bool TryCompute(Func<StatementVariable, object> valueOf, out object? computed)
    {
        computed = null;
        object[] literals = [.. variables.Select(variable => Literal(valueOf(variable), variable.isQuoted))];
        try
        {
            computed = Calculator.Compute(string.Format(CultureInfo.InvariantCulture, evaluationStatement, literals));
            return true;
        }
        catch (FormatException) { return false; }
    }

    /// <summary>A text is always a literal, whatever it contains.</summary>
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
