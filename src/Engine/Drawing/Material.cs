using SkiaSharp;

namespace Engine;

/// <summary>
/// A small shader with its settings. Everyone who shares a material sees its changes; <see cref="Copy"/> makes an independent one.
/// In content it is an asset: <c>{ "class": "Material", "shader": "Grey", "numbers": { "_Amount": 1 } }</c>.
/// </summary>
public sealed class Material : SettingsAsset
{
    /// <summary>How many created shaders are cached: enough for a few static visuals that share the material.</summary>
    const int MostKept = 8;

    [Authored] Dictionary<string, float> numbers = [];
    [Authored] Dictionary<string, Color> colors = [];
    [Authored] Dictionary<string, Sprite> sprites = [];

    readonly List<(SKImage Image, SKRect From, SKRect Place, SKShader Made)> kept = [];

    public Material() { }

    /// <param name="shader">The name of a shader: Wipe, Tint, Grey, Brightness, Blur, BlurBehind … Empty for none.</param>
    public Material(string shader, Blend blend = Blend.Cover)
    {
        Name = Shader = shader;
        Blend = blend;
    }

    [Authored] public string Shader { get; private set; } = "";

    public Blend Blend;

    /// <summary>Whether it changes only a picture's colours, so that the result can be cached.</summary>
    internal bool OnlyColours => Shader is not (Painter.Blur or Painter.BlurBehind) && Engine.Shader.Find(Shader).OnlyColours;

    /// <summary>Incremented whenever a setting changes.</summary>
    internal int Version { get; private set; }

    public new Material Copy() => (Material)base.Copy();

    public bool Has(string property) => numbers.ContainsKey(property) || colors.ContainsKey(property) || sprites.ContainsKey(property);

    /// <summary>0 if it was never set.</summary>
    public float GetFloat(string property) => numbers.GetValueOrDefault(property);

    /// <summary>White if it was never set.</summary>
    public Color GetColor(string property) => colors.TryGetValue(property, out var color) ? color : Color.White;

    public Sprite? GetSprite(string property) => sprites.GetValueOrDefault(property).OrNull();

    public void SetFloat(string property, float value)
    {
        if (numbers.TryGetValue(property, out float known) && known == value) return;
        numbers[property] = value;
        Forget();
    }

    public void SetColor(string property, Color value)
    {
        if (colors.TryGetValue(property, out var known) && known == value) return;
        colors[property] = value;
        Forget();
    }

    public void SetSprite(string property, Sprite? value)
    {
        if (ReferenceEquals(sprites.GetValueOrDefault(property), value)) return;
        if (value is null) sprites.Remove(property);
        else sprites[property] = value;
        Forget();
    }

    /// <summary>The shader for a picture in a rectangle. A static visual reuses the last frame's.</summary>
    internal SKShader Make(Shader shader, SKImage image, SKRect from, SKRect place)
    {
        foreach (var known in kept)
            if (ReferenceEquals(known.Image, image) && known.From == from && known.Place == place) return known.Made;
        if (kept.Count == MostKept) Forget();
        using var picture = Engine.Shader.Stretch(image, from, place);
        var made = shader.With(this, picture, null, place);
        kept.Add((image, from, place, made));
        return made;
    }

    void Forget()
    {
        Version++;
        foreach (var known in kept) known.Made.Dispose();
        kept.Clear();
    }
}
