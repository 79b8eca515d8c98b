using SkiaSharp;

namespace Engine;

/// <summary>Colour filters that multiply by a colour, kept for as long as about so many are in use.</summary>
static class TintFilters
{
    const int Most = 256;

    static readonly Dictionary<uint, SKColorFilter> kept = [];

    public static SKColorFilter Find(SKColor color)
    {
        if (kept.TryGetValue((uint)color, out var filter)) return filter;
        if (kept.Count >= Most) kept.Clear();       // paints may still hold some: the collector frees them
        return kept[(uint)color] = SKColorFilter.CreateBlendMode(color, SKBlendMode.Modulate);
    }
}
