namespace Engine;

public static partial class ContentCatalogue
{
    /// <summary>Everything that a loader knows, parts of files one by one. Files that can't be taken apart are reported.</summary>
    internal static List<ContentPlace> FindAll(Action<ContentException> report)
    {
        var found = new List<ContentPlace>();
        var index = Store.Index;
        foreach (var entry in index.Entries)
        {
            if (Path.GetFileName(entry.Path) is ContentIndex.FileName or ContentManifest.FileName) continue;
            string address = index.AddressOf(entry);
            foreach (var loader in ContentLoaders.Current.For(ContentLoaders.Current.EndingOf(entry.Path)))
            {
                try
                {
                    var parts = Store.PartsOf(entry, loader);
                    if (parts.Count == 0) found.Add(new(address, entry, "", loader));
                    else found.AddRange(parts.Select(part => new ContentPlace($"{address}/{part}", entry, part, loader)));
                }
                catch (ContentException fault) { report(fault.At(entry.Path, 0)); }
            }
        }
        foreach (var (name, address) in index.Keys.Concat(index.Labels.SelectMany(l => l.Value.Select(a => KeyValuePair.Create(l.Key, a)))))
            if (Store.Find(address, typeof(object)) is null)
                report(new($"{name} leads to \"{address}\", and there is nothing.{NearestName.Suggest(address, index.Addresses)}", ContentIndex.FileName));
        return found;
    }

    internal static string Suggest(string address) => NearestName.Suggest(address, Store.Index.Addresses);

    internal static object Load(ContentPlace place) => Store.Load(place, place.Loader.ContentType, isUse: false);
}
