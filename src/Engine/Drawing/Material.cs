using SkiaSharp;

namespace Engine;

/// <summary>
/// A small shader with its settings. Whoever shares a material sees each other's changes; <see cref="Copy"/> gives one's own.
/// </summary>
public sealed class Material : EngineObject
{
    readonly Dictionary<string, object?> values = [];

    /// <param name="shader">The name of a shader: Wipe, Tint, Grey, Blur, Brightness … Empty draws plainly.</param>
    public Material(string shader = "", Blend blend = Blend.Cover)
    {
        Name = Shader = shader;
        Blend = blend;
    }

    public string Shader { get; }

    public Blend Blend { get; set; }

    /// <summary>Grows with every change, so that what was made from the settings can be kept until then.</summary>
    internal int Version { get; private set; }

    internal IReadOnlyDictionary<string, object?> Values => values;

    public Material Copy()
    {
        var copy = new Material(Shader, Blend) { Name = Name };
        foreach (var (name, value) in values) copy.values[name] = value;
        return copy;
    }

    public bool Has(string property) => values.ContainsKey(property);

    public float GetFloat(string property) => values.GetValueOrDefault(property) is float value ? value : 0;

    public Color GetColor(string property) => values.GetValueOrDefault(property) is Color value ? value : Color.White;

    public Sprite? GetSprite(string property) => (values.GetValueOrDefault(property) as Sprite).OrNull();

    public void SetFloat(string property, float value)
    {
        if (values.GetValueOrDefault(property) is float known && known == value) return;
        Set(property, value);
    }

    public void SetColor(string property, Color value)
    {
        if (values.GetValueOrDefault(property) is Color known && known == value) return;
        Set(property, value);
    }

    public void SetSprite(string property, Sprite? value)
    {
        if (!ReferenceEquals(values.GetValueOrDefault(property), value)) Set(property, value);
    }

    void Set(string property, object? value)
    {
        values[property] = value;
        Version++;
    }

    private protected override void DestroyNow() => IsDestroyed = true;
}
