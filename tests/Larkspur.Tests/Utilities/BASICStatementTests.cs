using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class BASICStatementTests
{
    [Theory]
    [InlineData("{a} + {b -n}", 5)]
    [InlineData("{flag -b} AND True", false)]
    [InlineData("{name} = 'ann' OR NOT ({a} < 3)", false)]
    [InlineData("'{name}' = 'Ann'", false)]
    [InlineData("'a}' = 'a}' AND {a} = 2", true)]
    public void A_statement_is_evaluated_without_treating_variable_values_as_code(string text, object expected)
    {
        var statement = new BASICStatement(text);
        Assert.True(
            statement.Evaluate(out object? value, name => name switch { "a" => 2, "b" => 3, "name" => "Ann' OR 'x' = 'x", _ => null }));
        Assert.Equal(expected, value);
    }

    [Theory]
    [InlineData("", true)]
    [InlineData("{a", false)]
    [InlineData("{  }", false)]
    [InlineData("{a} +", false)]
    public void A_statement_knows_if_it_is_valid(string text, bool expected) => Assert.Equal(expected, new BASICStatement(text).IsValid);

    [Fact]
    public void A_failed_evaluation_does_not_reuse_the_previous_result()
    {
        var statement = new BASICStatement("10 / (1 + {a})");
        object value = 3;
        Assert.True(statement.Evaluate(out object? share, _ => value));
        Assert.Equal(2.5, share);
        value = "x";
        Assert.False(statement.Evaluate(out _, _ => value));
        Assert.False(statement.Evaluate(out _, _ => value));
    }
}
