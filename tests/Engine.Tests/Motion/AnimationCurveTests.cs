namespace Engine.Tests;

public sealed class AnimationCurveTests
{
    [Theory]
    [InlineData("0 1 1 1; 0.1 1.2; 1 1 -0.5 -0.5", -1, 1)]
    [InlineData("0 1 1 1; 0.1 1.2; 1 1 -0.5 -0.5", 0.1f, 1.2f)]
    [InlineData("0 1 1 1; 0.1 1.2; 1 1 -0.5 -0.5", 7, 1)]
    [InlineData("0 0 1 1; 1 1 1 1", 0.3f, 0.3f)]
    [InlineData("0 0; 1 1", 0.25f, 0.15625f)]
    [InlineData("1 1; 0 0", 0.5f, 0.5f)]
    [InlineData("0 3 0 Infinity; 1 4", 0.99f, 3)]
    [InlineData("", 1, 0)]
    public void An_animation_curve_passes_through_its_keys_and_stays_constant_beyond_them(string keys, float time, float expected)
    {
        var curve = AnimationCurve.Parse(keys);
        Assert.Equal(expected, curve.Evaluate(time), 5);
        Assert.Equal(expected, AnimationCurve.Parse(curve.ToString()).Evaluate(time), 5);
    }

    [Fact]
    public void The_error_for_an_invalid_curve_key_quotes_it() =>
        Assert.Contains("\"1\"", Assert.Throws<FormatException>(() => AnimationCurve.Parse("0 1; 1")).Message);
}
