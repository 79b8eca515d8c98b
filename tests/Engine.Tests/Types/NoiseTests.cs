namespace Engine.Tests;

public sealed class NoiseTests
{
    [Fact]
    public void Noise_is_smooth_and_fills_its_range()
    {
        var values = Enumerable.Range(0, 20000).Select(i => Noise.Perlin(i * 0.01f, -7.3f)).ToArray();
        Assert.InRange(values.Min(), 0, 0.25f);
        Assert.InRange(values.Max(), 0.75f, 1);
        Assert.InRange(values.Average(), 0.45f, 0.55f);
        Assert.All(values.Zip(values.Skip(1)), pair => Assert.InRange(MathF.Abs(pair.First - pair.Second), 0, 0.05f));
    }
}
