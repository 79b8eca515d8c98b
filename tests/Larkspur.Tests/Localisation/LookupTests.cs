using Engine;
using Larkspur.Localisation;

namespace Larkspur.Tests.Localisation;

public sealed class LookupTests : LocalisationTest
{
    [Fact]
    public void Placeholders_in_a_text_are_replaced_by_words_and_colours()
    {
        LoadTables(Header + "Win\tWin [0] {0}lives{/}, [1]! [2]\\nNow\tx\tx\tx\tx\n");
        LocSubstring[] words = [new("5"), new("Anna")];
        Assert.Equal("Win 5 {0}lives{/}, Anna! [2]\nNow", LocManager.GetTextViaLocHashID(new LocStruct("Win", words)));
        Assert.Equal("Win 5 <color=#FF8000FF>lives</color>, Anna! [2]\nNow",
            LocManager.GetTextViaLocHashID(new LocStruct("Win", words, [new(1, 0.5f, 0)])));
    }

    [Fact]
    public void A_text_can_be_looked_up_by_its_hash_number()
    {
        Assert.Equal("High", LocManager.GetTextViaLocHashID(unchecked((int)4000000000)));
        Assert.Equal(-294967296, new LocID("#-294967296").locId);
        Assert.Equal(479196852, new LocID("Retry").locId);
        Assert.Equal(TextHash.Of("#new"), new LocID("#new").locId);
    }

    [Theory]
    [InlineData("Guest", LocLanguages.German, LocManager.LocStatus.Success)]
    [InlineData("Half", LocLanguages.German, LocManager.LocStatus.NoTextFoundForLanguage)]
    [InlineData("Nothing", LocLanguages.German, LocManager.LocStatus.BadLocHashId)]
    [InlineData("#0", LocLanguages.Spanish, LocManager.LocStatus.Success)]
    public void A_missing_text_returns_its_reason_and_a_stand_in_text(string id, LocLanguages language, LocManager.LocStatus expected)
    {
        Assert.Equal(expected, LocManager.TryGetTextViaLocHashID(new LocStruct(id), language, out string text));
        Assert.Equal(id == "#0", text.Length == 0);
    }

    [Fact]
    public void Language_columns_are_found_by_name_in_any_order_and_with_any_line_ending()
    {
        LoadTables("<id>\tEnglish\tSPANISH\tItalian\tGerman\tFrench\r\n\r\nOne\te\ts\ti\tg\tf\r\n \t \r\nTwo\tE\tS\tI\tG\tF\r\n");
        Assert.Equal("s", LocManager.GetTextViaLocHashID("One", LocLanguages.Spanish));
        Assert.Equal("F", LocManager.GetTextViaLocHashID("Two", LocLanguages.French));
        Assert.Empty(Log);
    }

    [Fact]
    public void A_later_table_supplies_only_the_texts_missing_from_earlier_ones()
    {
        LoadTables(Header + "A\ta\ta\ta\ta\ta\n", Header + "A\tb\tb\tb\tb\tb\nB\tc\tc\tc\tc\tc\n");
        Assert.Equal("a", LocManager.GetTextViaLocHashID("A"));
        Assert.Equal("c", LocManager.GetTextViaLocHashID("B"));
    }
}
