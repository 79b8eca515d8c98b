using System.Numerics;

namespace Engine.Tests;

public sealed class TextValueTests : EngineTest
{
    public static TheoryData<string, object> Values => new()
    {
        { "1.5", 1.5f }, { "-3", -3 }, { "true", true }, { "ui", Layer.UI }, { "UI, Debug", Layer.UI | Layer.Debug },
        { "1 2.5", new Vector2(1, 2.5f) }, { "1, 2", new Vector3(1, 2, 0) }, { "1.5", TimeSpan.FromSeconds(1.5) },
        { "00:01:30", TimeSpan.FromSeconds(90) }, { "2026-01-31", new DateTime(2026, 1, 31, 0, 0, 0, DateTimeKind.Utc) },
    };

    [Theory, MemberData(nameof(Values))]
    public void Text_is_parsed_as_the_requested_type(string text, object value) =>
        Assert.Equal(value, TextValue.Parse(text, value.GetType()));

    [Theory]
    [InlineData("1,5", typeof(float), "\"1,5\" isn't a valid number.")]
    [InlineData("300", typeof(byte), "\"300\" isn't a valid whole number in range.")]
    [InlineData("Debgu", typeof(Layer), "There is no Layer called Debgu. Did you mean Debug?")]
    [InlineData("1", typeof(Vector2), "\"1\" isn't a valid pair of numbers: write them like 1 2.5.")]
    public void The_error_for_an_invalid_text_value_says_what_is_wrong(string text, Type type, string message) =>
        Assert.Equal(message, Assert.Throws<ContentException>(() => TextValue.Parse(text, type)).Message);
}
