using System.Collections.Concurrent;
using SkiaSharp;
using Svg.Skia.TypefaceProviders;

namespace Engine;

/// <summary>Gives drawings the typeface that comes with the program, in the weight that they ask for.</summary>
sealed class PackagedTypefaces : ITypefaceProvider
{
    static readonly ConcurrentDictionary<string, SKTypeface> loaded = new();

    public SKTypeface? FromFamilyName(string family, SKFontStyleWeight weight, SKFontStyleWidth width, SKFontStyleSlant slant)
    {
        string name = weight switch
        {
            <= SKFontStyleWeight.Light => "Light",
            <= SKFontStyleWeight.Normal => "Regular",
            <= SKFontStyleWeight.Medium => "Medium",
            <= SKFontStyleWeight.SemiBold => "SemiBold",
            <= SKFontStyleWeight.Bold => "Bold",
            _ => "ExtraBold",
        };
        if (slant != SKFontStyleSlant.Upright) name = name == "Regular" ? "Italic" : name + "Italic";
        return loaded.GetOrAdd(name, static n => SKTypeface.FromFile(Path.Combine(AppContext.BaseDirectory, "fonts", $"OpenSans-{n}.ttf")));
    }
}
