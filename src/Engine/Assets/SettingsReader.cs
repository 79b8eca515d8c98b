namespace Engine;

/// <summary>Fills a settings asset from its file. "#Name" in it means another asset of the same file.</summary>
sealed class SettingsReader(ContentFile file) : AuthoredReader
{
    public SettingsAsset Read(AuthoredNode node, Type asked)
    {
        if (node.ClassName is null) throw node.Fault($"The asset doesn't say what it is: write \"class\": \"{(asked.IsAbstract ? "…" : asked.Name)}\".");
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
