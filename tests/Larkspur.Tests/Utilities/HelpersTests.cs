using Larkspur.Utilities;

namespace Larkspur.Tests;

public sealed class HelpersTests
{
    [Theory]
    [InlineData("", 757602046)]
    [InlineData("abc", 536991770)]
    public void String_hash_codes_match_saved_data(string text, int expected) => Assert.Equal(expected, Helpers.GetStringHashCode(text));

    [Fact]
    public void A_shuffle_moves_every_element()
    {
        int[] three = [0, 1, 2], many = [.. Enumerable.Range(0, 20)];
        Helpers.Shuffle(three);
        Assert.Equal([2, 0, 1], three);
        Helpers.Shuffle(many, 5);
        Assert.DoesNotContain(Enumerable.Range(0, 20), i => many[i] == i);
        int[] again = [.. Enumerable.Range(0, 20)];
        Helpers.Shuffle(again, 5);
        Assert.Equal(many, again);
    }
}
