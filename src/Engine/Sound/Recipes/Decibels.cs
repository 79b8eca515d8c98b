namespace Engine;

static class Decibels
{
    public static float ToFactor(float decibels) => MathF.Pow(10, decibels / 20);

    public static float FromFactor(float factor) => 20 * MathF.Log10(Math.Max(factor, 1e-9f));
}
