namespace Engine;

/// <summary>
/// Reads settings assets: JSON with comments, <c>{ "class": "TileFactory", "health": 3, "next": "tiles/crate-2" }</c>. A file
/// <c>{ "assets": { "Red": { … }, "Blue": { … } } }</c> holds several, each with an address of its own below the file's.
/// </summary>
sealed class SettingsLoader : IContentLoader
{
    public Type ContentType => typeof(SettingsAsset);

    public IReadOnlyList<string> Endings { get; } = [".json"];

    public IEnumerable<string> PartsOf(ContentFile file)
    {
        var root = Parse(file);
        return root.ClassName is null && root.Member("assets") is { } assets ? assets.Members.Select(m => m.Name) : [];
    }

    public object Load(ContentFile file, Type asked)
    {
        var node = Parse(file);
        if (file.Part.Length > 0) node = node.Member("assets")!.Member(file.Part)!;
        return new SettingsReader(file).Read(node, asked);
    }

    static AuthoredNode Parse(ContentFile file) => file.Parse(() => AuthoredNode.FromJson(file.ReadText(), file.Path));
}
