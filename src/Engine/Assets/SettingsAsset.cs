using System.Reflection;

namespace Engine;

/// <summary>
/// A named record of authored values: an archetype, a factory, a database, a level. Each address yields one object, compared by
/// identity. Assets are independent of scenes and can be used on any thread. Public fields, and private ones marked
/// <see cref="AuthoredAttribute"/>, are filled from the asset's file.
/// </summary>
public abstract class SettingsAsset : EngineObject
{
    static readonly List<SettingsAsset> endings = [];

    /// <summary>The address it was loaded from; empty if it was created in code.</summary>
    [NotAuthored] public string Address { get; internal set; } = "";

    /// <summary>Called once the fields are filled: after loading, creating or copying.</summary>
    protected internal virtual void OnLoaded() { }

    /// <summary>Called when the asset is destroyed, and when the program exits.</summary>
    protected internal virtual void OnUnloaded() { }

    public static T Create<T>(string name = "") where T : SettingsAsset, new()
    {
        var asset = new T { Name = name };
        asset.Begin();
        return asset;
    }

    /// <summary>
    /// A deep copy, which still refers to the same assets. It has no address, and can be made on any thread.
    /// </summary>
    public SettingsAsset Copy()
    {
        var copy = (SettingsAsset)Activator.CreateInstance(GetType(), nonPublic: true)!;
        copy.Name = Name;
        var copier = new ValueCopier();
        copier.Add(this, copy);
        copier.CopyMembers(this, copy);
        copy.Begin();
        return copy;
    }

    /// <summary>Called once all fields are filled. Registers the asset if it has an <see cref="OnUnloaded"/> of its own.</summary>
    internal void Begin()
    {
        if (HearsEnd(GetType())) lock (endings) endings.Add(this);
        OnLoaded();
    }

    /// <summary>Calls <see cref="OnUnloaded"/> on the registered assets, when the program exits.</summary>
    internal static void EndAll()
    {
        SettingsAsset[] all;
        lock (endings)
        {
            all = [.. endings];
            endings.Clear();
        }
        foreach (var asset in all) asset.End();
    }

    private protected override void DestroyNow()
    {
        lock (endings) endings.Remove(this);
        End();
        IsDestroyed = true;
    }

    void End()
    {
        try { OnUnloaded(); }
        catch (Exception error) { EngineLog.Exception(error, this); }
    }

    static bool HearsEnd(Type type) =>
        type.GetMethod(nameof(OnUnloaded), BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public,
            [])!.DeclaringType != typeof(SettingsAsset);
}

/// <summary>
/// Reads settings assets: JSON with comments, <c>{ "class": "TileFactory", "health": 3, "next": "tiles/crate-2" }</c>. A file
/// <c>{ "assets": { "Red": { … }, "Blue": { … } } }</c> contains several, each with its own address below the file's.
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

/// <summary>Fills a settings asset from its file, in which "#Name" refers to another asset of the same file.</summary>
sealed class SettingsReader(ContentFile file) : AuthoredReader
{
    public SettingsAsset Read(AuthoredNode node, Type asked)
    {
        if (node.ClassName is null)
            throw node.Fault($"The asset doesn't say what it is: write \"class\": \"{(asked.IsAbstract ? "…" : asked.Name)}\".");
        SettingsAsset asset;
        try { asset = (SettingsAsset)Make(TypeCatalogue.Find(node.ClassName, typeof(SettingsAsset))); }
        catch (ContentException fault) { throw fault.At(node.File, node.Line); }
        asset.Address = file.Address;
        asset.Name = file.Name;
        ContentPlaces.Note(asset, node);
        file.Announce(asset);
        var members = node.Members;
        if (node.Member("name") is { Text: { } name } && AuthoredMembers.Of(asset.GetType()).Find("name") is null)
        {
            asset.Name = name;
            members = node.Without("name").Members;
        }
        Fill(asset, members);
        ThrowFaults();
        asset.Begin();
        return asset;
    }

    protected override object? FindReference(string text, Type type)
    {
        if (!text.StartsWith('#')) return ContentCatalogue.LoadReferred(text, type);
        string folder = file.Part.Length > 0 ? file.Address[..^(file.Part.Length + 1)] : file.Address;
        return ContentCatalogue.Load($"{folder}/{text[1..]}", type);
    }
}
