namespace Engine;

/// <summary>A text file of the content, as it was written.</summary>
public sealed class TextAsset(string name, string text)
{
    /// <summary>The file's name without its ending.</summary>
    public string Name { get; } = name;

    public string Text { get; } = text;
}
