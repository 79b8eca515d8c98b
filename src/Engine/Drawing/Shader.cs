using System.Text.RegularExpressions;
using SkiaSharp;

namespace Engine;

/// <summary>
/// A small program that colours pictures, on the GPU as well as the CPU. It reads the picture as <c>picture</c>, what has been drawn
/// so far as <c>screen</c>, and the material's settings by their names.
/// </summary>
sealed partial class Shader
{
    /// <summary>A setting that holds where the picture is drawn, for shaders that move it.</summary>
    const string Place = "_Place";

    static readonly Dictionary<string, Shader> known = [];

    readonly SKRuntimeEffect effect;

    /// <summary>How many numbers each setting takes.</summary>
    readonly Dictionary<string, int> settings = [];

    Shader(string name, string source)
    {
        effect = SKRuntimeEffect.CreateShader(source, out string errors)
            ?? throw new ContentException($"The shader can't be compiled: {errors}", $"{name}.sksl");
        ReadsScreen = effect.Children.Contains("screen");
        OnlyColours = effect.Children.Count() == 1 && !source.Contains(Place)
            && Sample().Matches(source).All(static sample => sample.Groups["place"].Value == "at");
        foreach (Match setting in Setting().Matches(source))
            settings[setting.Groups["name"].Value] = setting.Groups["size"].Value is { Length: > 0 } size ? int.Parse(size) : 1;
    }

    public bool ReadsScreen { get; }

    /// <summary>Whether each pixel's new colour depends on its old one alone, not on where the picture is.</summary>
    public bool OnlyColours { get; }

    /// <exception cref="ContentException">There is no such shader, or it is faulty.</exception>
    public static Shader Find(string name)
    {
        if (known.TryGetValue(name, out var shader)) return shader;
        using var file = typeof(Shader).Assembly.GetManifestResourceStream($"{name}.sksl")
            ?? throw new ContentException($"There is no shader called {name}.{NearestName.Suggest(name, Names)}");
        using var reader = new StreamReader(file);
        return known[name] = new(name, reader.ReadToEnd());
    }

    public static IEnumerable<string> Names =>
        typeof(Shader).Assembly.GetManifestResourceNames()
            .Where(n => n.EndsWith(".sksl", StringComparison.Ordinal))
            .Select(Path.GetFileNameWithoutExtension)!;

    /// <param name="place">Where the picture is drawn, in the canvas's space; pictures among the settings are stretched to it.</param>
    public SKShader With(Material material, SKShader picture, SKShader? screen, SKRect place)
    {
        using var uniforms = new SKRuntimeEffectUniforms(effect);
        foreach (var (name, size) in settings)
        {
            // All must be set: what the material leaves out is 0, or white.
            if (name == Place) uniforms[name] = new[] { place.Left, place.Top, place.Width, place.Height };
            else if (size == 1) uniforms[name] = material.GetFloat(name);
            else if (material.GetColor(name) is var color) uniforms[name] = new[] { color.r, color.g, color.b, color.a };
        }
        using var children = new SKRuntimeEffectChildren(effect);
        foreach (var name in effect.Children)
        {
            children[name] = name switch
            {
                "picture" => picture,
                "screen" => screen ?? picture,
                _ => Stretch(material.GetSprite(name), place),
            };
        }
        return effect.ToShader(uniforms, children);
    }

    public static SKShader Stretch(Sprite? sprite, SKRect place)
    {
        if (sprite == null || sprite.Picture.IsDestroyed) return SKShader.CreateColor(SKColors.White);
        var raster = sprite.Picture.Rasters.Find(sprite.Picture.Size.X, sprite.Picture.Size.Y, mustFit: true, out _);
        var from = Painter.Pixels(raster, sprite.Picture, sprite.Part);
        return Stretch(raster.Pixels, from, place);
    }

    /// <summary>Part of a picture, stretched to a rectangle.</summary>
    public static SKShader Stretch(SKImage image, SKRect from, SKRect place)
    {
        float x = place.Width / from.Width, y = place.Height / from.Height;
        var matrix = new SKMatrix(x, 0, place.Left - from.Left * x, 0, y, place.Top - from.Top * y, 0, 0, 1);
        return image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, linear, matrix);
    }

    static readonly SKSamplingOptions linear = new(SKFilterMode.Linear);

    [GeneratedRegex(@"\.eval\((?<place>.*?)\)")]
    private static partial Regex Sample();

    [GeneratedRegex(@"^\s*uniform\s+float(?<size>4?)\s+(?<name>\w+)\s*;", RegexOptions.Multiline)]
    private static partial Regex Setting();
}
