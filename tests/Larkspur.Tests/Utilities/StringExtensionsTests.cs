using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class StringExtensionsTests
{
    [Theory]
    [InlineData("a(b)c(d)e", "ace")]
    [InlineData("a(b(c)d)e", "ae")]
    [InlineData("a)b(c)", "a)b")]
    [InlineData("a(b", "a(b")]
    public void Text_in_nested_brackets_is_removed(string text, string expected) => Assert.Equal(expected, text.RemoveInsideTag('(', ')'));

    [Fact]
    public void Tags_are_rewritten_from_the_inside_out_and_never_twice()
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
    public void Searching_backwards_for_a_character_skips_bracketed_text(int occurrence, int expected) =>
        Assert.Equal(expected, "A.B(C.D).E".FindLastIndexNotInsideTag('.', "{(<", "})>", -1, occurrence));

    [Theory]
    [InlineData("a12b", 1, 2, 12, null)]
    [InlineData("12", 1, 2, 0, "Extracted sub-string is out of bounds!")]
    [InlineData("1x", 0, 2, 0, "Extracted sub-string is not a number!")]
    public void A_number_is_read_from_part_of_a_text_or_refused_with_a_reason(string text, int from, int count, int expected, string? error)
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
