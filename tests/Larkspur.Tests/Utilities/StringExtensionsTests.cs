using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class StringExtensionsTests
{
    [Theory]
    [InlineData("a(b)c(d)e", "ace")]
    [InlineData("a(b(c)d)e", "ae")]
    [InlineData("a)b(c)", "a)b")]
    [InlineData("a(b", "a(b")]
    public void Removes_outermost_spans(string text, string expected) => Assert.Equal(expected, text.RemoveInsideTag('(', ')'));

    [Fact]
    public void Rewrites_inner_spans_first_and_never_its_own_text()
    {
        var seen = new List<string>();
        Assert.Equal("xABCy", "x<a<b>c>y".ModifyTags('<', '>', inside => { seen.Add(inside); return inside.ToUpperInvariant(); }));
        Assert.Equal(["b", "aBc"], seen);
        Assert.Equal("x<a<b>c>y", "x<a<b>c>y".ModifyTags('<', '>', inside => $"<{inside}>"));
    }

    [Theory]
    [InlineData(1, 8)]
    [InlineData(2, 1)]
    [InlineData(3, -1)]
    public void Finds_points_outside_brackets(int occurrence, int expected) =>
        Assert.Equal(expected, "A.B(C.D).E".FindLastIndexNotInsideTag('.', "{(<", "})>", -1, occurrence));

    [Theory]
    [InlineData("a12b", 1, 2, 12, null)]
    [InlineData("12", 1, 2, 0, "Extracted sub-string is out of bounds!")]
    [InlineData("1x", 0, 2, 0, "Extracted sub-string is not a number!")]
    public void Reads_a_run_of_digits(string text, int from, int count, int expected, string? error)
    {
        if (error is null) Assert.Equal(expected, text.ExtractInt(from, count));
        else Assert.Equal(error, Assert.ThrowsAny<Exception>(() => text.ExtractInt(from, count)).Message);
    }

    [Fact]
    public void A_seeded_shuffle_is_the_same_everywhere()
    {
        var stream = new Engine.RandomStream { State = 1 };
        List<char> pair = ['a', 'b'];
        pair.Shuffle(ref stream);
        Assert.Equal(['b', 'a'], pair);
        Assert.Equal(270369u, stream.State);
    }
}
