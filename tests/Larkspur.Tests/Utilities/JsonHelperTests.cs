using Larkspur.Utilities;
using Newtonsoft.Json.Linq;

namespace Larkspur.Tests;

public sealed class JsonHelperTests
{
    static JToken Parse(string json) => JToken.Parse(json.Replace('\'', '"'));

    static string Compact(JToken token) => token.ToString(Newtonsoft.Json.Formatting.None).Replace('"', '\'');

    [Theory]
    [InlineData("{'a':1,'v':2}", "{'v':3,'a':1}", "v", true)]
    [InlineData("{'b':{'v':2}}", "{'b':{'v':3}}", "v", false)]
    [InlineData("{'a':1}", "{'a':1,'b':null}", "", false)]
    [InlineData("[1,2]", "[2,1]", "", false)]
    [InlineData("1", "1.0", "", false)]
    public void JSON_is_compared_deeply_except_for_an_ignored_top_level_field(string left, string right, string ignored, bool expected) =>
        Assert.Equal(expected, JsonHelper.BetterDeepEquals(Parse(left), Parse(right), ignored));

    [Fact]
    public void A_JSON_date_equals_its_text_form()
    {
        var date = new DateTime(2026, 3, 4, 5, 6, 7, DateTimeKind.Utc);
        Assert.True(JsonHelper.BetterDeepEquals(new JValue(date), new JValue("2026-03-04T05:06:07Z")));
    }

    [Theory]
    [InlineData("{'a':1,'b':{'c':'x'}}", "{'a':2,'b':{'c':'y'},'d':[1]}", "{'d':{'-':[1]},'a':{'+':1,'-':2},'b':{'c':{'+':'x','-':'y'}}}",
        "d: - [1]|a: 2 -> 1|b.c: 'y' -> 'x'")]
    [InlineData("[1,2]", "[2,1,1]", "{}", "")]
    [InlineData("{'l':[1,3]}", "{'l':[1,2]}", "{'l':{'+':[3],'-':[2]}}", "l: - [2]|l: + [3]")]
    [InlineData("1.0", "1", "{'+':1.0,'-':1}", ": 1 -> 1.0")]
    public void A_JSON_diff_lists_what_was_added_removed_and_changed(string current, string model, string diff, string lines)
    {
        var found = JsonHelper.FindDiff(Parse(current), Parse(model));
        Assert.Equal(diff, Compact(found));
        Assert.Equal(lines, string.Join('|', JsonHelper.CompressDiff(found)));
    }

    [Fact]
    public void A_JSON_diff_truncates_long_texts_only_if_that_makes_them_shorter()
    {
        var diff = JsonHelper.FindDiff(new JObject { ["long"] = new string('x', 40), ["short"] = new string('y', 30) }, new JObject(), 10);
        Assert.Equal("xxxxxxxxxx... Truncated(Length: 40)", (string?)diff["long"]!["+"]);
        Assert.Equal(30, ((string)diff["short"]!["+"]!).Length);
    }

    [Fact]
    public void Minimal_JSON_omits_empty_lists_and_objects() =>
        Assert.Equal("{'zero':0,'none':null}",
            JsonHelper.SerializeToMinimalJson(new { zero = 0, none = (string?)null, list = new int[0], deep = new { list = new int[0] } })
            .Replace('"', '\''));
}
