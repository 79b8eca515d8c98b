using SkiaSharp;

namespace Engine;

/// <summary>
/// Drawing from an atlas takes arrays that are drawn whole. These are kept for every length that comes up, in steps, so that
/// a resting screen makes none; what is left over draws nothing.
/// </summary>
static class AtlasArrays
{
    const int Exact = 16, Step = 32;

    static readonly List<(SKRect[], SKRotationScaleMatrix[], SKColor[])?> kept = [];

    public static (SKRect[] From, SKRotationScaleMatrix[] At, SKColor[] Colors) For(int count)
    {
        int index = count <= Exact ? count : Exact + (count - Exact + Step - 1) / Step;
        int length = count <= Exact ? count : Exact + (index - Exact) * Step;
        while (kept.Count <= index) kept.Add(null);
        return kept[index] ??= (new SKRect[length], new SKRotationScaleMatrix[length], new SKColor[length]);
    }
}
