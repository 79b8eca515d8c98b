using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>A drawing of a skeleton. It is read only once, and can then be drawn in any colour.</summary>
public sealed class SkeletonPicture
{
    /// <summary>How many colours to cache, in case a player drags through all of them.</summary>
    const int MostInks = 24;

    readonly Dictionary<Color, SKPicture> inked = [];
    Lazy<InkedShapes>? shapes;

    internal SkeletonPicture(string address) => Address = address;

    public string Address { get; }

    /// <summary>The area of the canvas that it covers.</summary>
    internal SKRect Bounds => Shapes.Bounds;

    /// <summary>The centre of its canvas.</summary>
    internal Vector2 Centre => Shapes.Size / 2;

    internal bool IsLoaded => shapes != null;

    /// <summary>If it hasn't been loaded in time, this waits for it.</summary>
    InkedShapes Shapes => (shapes ??= Begin(ContentCatalogue.Load<byte[]>(Address))).Value;

    /// <param name="waits">Whether to wait for its shapes too; otherwise they are created in the background.</param>
    internal async Task LoadAsync(bool waits, CancellationToken cancel)
    {
        if (await ContentCatalogue.LoadAsync<byte[]>(Address, cancel) is var file && shapes is null) shapes = Begin(file);
        else ContentCatalogue.Release(file);
        if (waits && !Background.RunsInline) await Background.Run(() => shapes.Value, cancel);
    }

    /// <param name="ink">Null keeps the file's own colour.</param>
    internal SKPicture In(Color? ink)
    {
        var colour = ink?.WithAlpha(1) ?? Shapes.OwnInk;
        if (inked.TryGetValue(colour, out var known)) return known;
        if (inked.Count >= MostInks) inked.Clear();     // layers may still use some: the garbage collector frees them
        return inked[colour] = Shapes.In(colour);
    }

    Lazy<InkedShapes> Begin(byte[] file)
    {
        ContentCatalogue.Release(file);
        return Background.Prepare(() => VectorFile.Read(file, Address + ".svg").ReadInkedShapes());
    }
}

/// <summary>The drawings in a skeleton's folders. The file "hand@open.svg" is the variant "open" of the picture "hand".</summary>
sealed class SkeletonPictures
{
    readonly SortedDictionary<string, Dictionary<string, SkeletonPicture>> byName = new(StringComparer.Ordinal);
    readonly Dictionary<string, SkeletonPicture> byAddress = [];

    public SkeletonPictures(Dictionary<string, string> prefixByFolder)
    {
        var files = prefixByFolder.SelectMany(folder => ContentCatalogue.AddressesIn(folder.Key).Select(at => (at, folder.Value)));
        foreach (var (address, prefix) in files)
        {
            string[] name = (prefix + address[(address.LastIndexOf('/') + 1)..]).Split('@');
            if (!byName.TryGetValue(name[0], out var variants)) byName[name[0]] = variants = [];
            variants[name.ElementAtOrDefault(1) ?? ""] = byAddress[address] = new(address);
        }
    }

    public IReadOnlyDictionary<string, SkeletonPicture>? Find(string name) => byName.GetValueOrDefault(name);

    /// <summary>The parts of a group: "top.shirt" for the pictures "top.shirt.torso" and "top.shirt.arm".</summary>
    public IEnumerable<string> PartsOf(string group)
    {
        var inGroup = byName.Keys.Where(name => name.StartsWith(group + ".", StringComparison.Ordinal));
        return inGroup.Select(name => string.Join('.', name.Split('.')[..2])).Distinct();
    }

    /// <summary>All drawings by their addresses, with their names.</summary>
    public IEnumerable<(string Address, string Name)> All =>
        byName.SelectMany(picture => picture.Value.Values.Select(variant => (variant.Address, picture.Key)));

    public string Suggest(string name) => NearestName.Suggest(name, byName.Keys);

    public Task LoadAsync(IEnumerable<string> addresses, CancellationToken cancel)
    {
        var missing = addresses.Distinct().Select(address => byAddress[address]).Where(picture => !picture.IsLoaded);
        // What is visible at once comes first; the many moods of a face follow while it is on screen.
        var loads = missing.Select(picture => (Picture: picture, IsPlain: !picture.Address.Contains('@'))).OrderBy(load => !load.IsPlain);
        return Task.WhenAll(loads.Select(load => load.Picture.LoadAsync(load.IsPlain, cancel)));
    }
}
