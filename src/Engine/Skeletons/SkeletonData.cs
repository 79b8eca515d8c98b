using System.Numerics;

namespace Engine;

/// <summary>
/// A figure: a rig with the figure's pivots, everything that it can wear, and all its animations. Its pictures are drawn in place on one
/// canvas, and positions are points on that canvas, with y pointing down. All skeletons of the figure share this data.
/// </summary>
public sealed class SkeletonData : SettingsAsset
{
    /// <summary>A skin as written in the file.</summary>
    public sealed class SkinEntry
    {
        /// <summary>Names of parts, separated by spaces. "top.shirt" stands for all its pieces and their variants.</summary>
        public string Parts = "";

        /// <summary>A fixed colour, whatever its wearer chooses.</summary>
        public Color? Ink;

        /// <summary>Whether it always keeps the colours of its files.</summary>
        public bool OwnColours;

        public Dictionary<string, SkinShape> Shapes = [];

        /// <summary>Values of switches while it is worn and no animation sets them.</summary>
        public Dictionary<string, string> Switches = [];

        /// <summary>Values of switches that are replaced with others while it is worn.</summary>
        public Dictionary<string, string> Aliases = [];
    }

    readonly OrderedDictionary<string, Skin> skinsByName = [];
    readonly OrderedDictionary<string, SkeletonMotion> animationsByName = [];

    /// <summary>Folders that hold its pictures, at any depth. A picture's name is the folder's prefix and the file's name.</summary>
    [Authored] Dictionary<string, string> pictures = [];
    [Authored] Dictionary<string, Vector2> pivots = [];

    /// <summary>For each shape, the point from which it stretches, or two for a pair such as eyes.</summary>
    [Authored] Dictionary<string, Vector2[]> centres = [];
    [Authored] SkeletonMotions? motions;
    [Authored] string animationPrefix = "";

    /// <summary>A skin with "{eye}" in its name exists once for each word in the list "eye", which its parts may use too.</summary>
    [Authored] Dictionary<string, string[]> lists = [];
    [Authored] Dictionary<string, SkinEntry> skins = [];

    /// <summary>For each group, the name prefix of skins without an entry: the pictures of "top.19" are enough to make a skin.</summary>
    [Authored] Dictionary<string, string> unlisted = [];

    SkeletonPictures library = null!;

    [Authored] public SkeletonRig Rig { get; private set; } = null!;

    /// <summary>In the order of the file.</summary>
    public IReadOnlyList<Skin> Skins => skinsByName.Values;

    public IReadOnlyList<string> AnimationNames => animationsByName.Keys;

    /// <summary>For each bone.</summary>
    internal Vector2[] Pivots { get; private set; } = [];

    public Skin? FindSkin(string? name) => name is null ? null : skinsByName.GetValueOrDefault(name);

    public SkeletonMotion? FindAnimation(string? name) => name is null ? null : animationsByName.GetValueOrDefault(name);

    /// <summary>Whether any of a skin's pictures takes the colour of its own slot.</summary>
    public bool TakesInk(Skin skin) => skin.Attachments.Any(part => part.TakesInk && Rig.Slots[part.Slot].InkIndex == part.Slot);

    /// <summary>Loads pictures by their addresses, all at once. They stay loaded for everyone who wears them.</summary>
    /// <exception cref="ContentException">A picture can't be downloaded or read.</exception>
    public Task LoadPicturesAsync(IEnumerable<string> addresses, CancellationToken cancel = default) =>
        library.LoadAsync(addresses, cancel);

    internal Vector2[] CentresOf(string shape) => centres[shape];

    protected internal override void OnLoaded()
    {
        if (Rig is null) throw new ContentException("A skeleton needs its \"rig\".");
        Pivots = [.. Rig.Bones.Select(bone => pivots.TryGetValue(bone.Name, out var pivot)
            ? pivot
            : throw new ContentException($"The bone {bone.Name} has no position: add it to \"pivots\"."))];
        library = new(pictures);
        var worn = new HashSet<string>();
        foreach (var (name, entry) in skins)
            foreach (var (fullName, parts) in Expand(name, entry.Parts))
            {
                string[] partNames = parts.Split(' ', StringSplitOptions.RemoveEmptyEntries);
                worn.UnionWith(partNames);
                AddSkin(fullName, partNames, entry);
            }
        foreach (var (group, prefix) in unlisted)
            foreach (string part in library.PartsOf(group).Where(part => !worn.Contains(part)))
                AddSkin(prefix + part[(group.Length + 1)..], [part], new());
        foreach (var motion in motions?.Build(Rig, animationPrefix) ?? []) animationsByName[motion.Name] = motion;
        CheckSwitches();
    }

    /// <summary>A missing variant shows the plain picture, so a typo would never be noticed.</summary>
    void CheckSwitches()
    {
        foreach (var (name, clip) in motions?.Clips ?? [])
            foreach (var (key, values) in clip.Switches)
            {
                var switched = Skins.SelectMany(skin => skin.Attachments).Where(part => Rig.Slots[part.Slot].Switch == key);
                var known = switched.SelectMany(part => part.Variants.Keys).Concat(Skins.SelectMany(skin => skin.Aliases.Keys));
                var variants = values.Values.Except(["", SkeletonRig.Plain, SkeletonRig.Nothing]);
                if (variants.FirstOrDefault(variant => !known.Contains(variant)) is { } value)
                    throw ContentCheck.FaultOf(clip, $"The clip {name} switches {key} to \"{value}\", but no picture ends in @{value}.");
            }
    }

    IEnumerable<(string Name, string Parts)> Expand(string name, string parts)
    {
        foreach (var (list, words) in lists)
            if (name.Contains($"{{{list}}}"))
                return words.Select(word => (name.Replace($"{{{list}}}", word), parts.Replace($"{{{list}}}", word)));
        return [(name, parts)];
    }

    void AddSkin(string name, string[] parts, SkinEntry entry)
    {
        if (entry.Shapes.Keys.FirstOrDefault(shape => !centres.ContainsKey(shape)) is { } unknown)
            throw new ContentException($"The skin {name} has the shape \"{unknown}\", which needs a point in \"centres\".");
        var skin = new Skin(name);
        foreach (string part in parts)
        {
            var found = Attach(part, entry).ToList();
            if (found.Count == 0) throw new ContentException($"The skin {name} has no pictures of \"{part}\".{library.Suggest(part)}");
            found.ForEach(skin.Put);
        }
        foreach (var (key, value) in entry.Switches) skin.Switches[Rig.IndexOfSwitch(key)] = value;
        foreach (var (key, value) in entry.Shapes) skin.Shapes[key] = value;
        foreach (var (key, value) in entry.Aliases) skin.Aliases[key] = value;
        if (!skinsByName.TryAdd(name, skin)) throw new ContentException($"There are two skins called {name}.");
    }

    IEnumerable<Attachment> Attach(string part, SkinEntry entry)
    {
        string group = part.Split('.')[0];
        foreach (var (index, slot) in Rig.Slots.Index())
            if (slot.Groups.Contains(group) && library.Find(slot.Piece.Length > 0 ? $"{part}.{slot.Piece}" : part) is { } variants)
                yield return new(index, variants, entry.Ink, TakesInk: entry.Ink is null && !entry.OwnColours);
    }

    /// <summary>Drawings that no skin uses: the last word of their name isn't a piece, or there is no skin for them.</summary>
    internal IEnumerable<ContentException> FindUnworn()
    {
        var worn = Skins.SelectMany(skin => skin.Attachments).SelectMany(part => part.Variants.Values).Select(it => it.Address).ToHashSet();
        foreach (var (address, name) in library.All.Where(picture => !worn.Contains(picture.Address)))
        {
            string[] words = name.Split('.');
            string[] pieces = [.. Rig.Slots.Where(slot => slot.Groups.Contains(words[0])).Select(slot => slot.Piece).Distinct()];
            bool fits = pieces.Contains(words[^1]) || (words.Length <= 2 && pieces.Contains(""));
            yield return new(fits
                ? $"No skin of {Address}.json has \"{name}\" among its parts, so nobody would see it."
                : $"No slot of {Rig.Address}.json takes \"{name}\", so nobody would see it." + NearestName.Suggest(words[^1], pieces),
                address + ".svg");
        }
    }

    /// <summary>Drawings that can't be read, or whose canvas differs from the others', which would put them in the wrong place.</summary>
    internal List<ContentException> FindMisplaced()
    {
        List<ContentException> faults = [];
        List<(string Address, Vector2 Size)> drawings = [];
        var worn = Skins.SelectMany(skin => skin.Attachments).Where(part => !Rig.Slots[part.Slot].Centred);
        foreach (var picture in worn.SelectMany(part => part.Variants.Values).Distinct())
            try { drawings.Add((picture.Address, picture.Centre * 2)); }
            catch (ContentException fault) { faults.Add(fault); }
        var canvas = drawings.CountBy(drawing => drawing.Size).OrderByDescending(size => size.Value).FirstOrDefault().Key;
        foreach (var (address, size) in drawings.Where(drawing => drawing.Size != canvas))
            faults.Add(new($"It measures {size.X} x {size.Y}, and the other drawings {canvas.X} x {canvas.Y}.", address + ".svg"));
        return faults;
    }
}

/// <summary>If a sleeve's file name is misspelt, the garment would be worn without it, and nobody would be told.</summary>
sealed class SkeletonCheck : IContentCheck
{
    public IEnumerable<ContentException> Check() =>
        ContentCheck.FindAll<SkeletonData>().SelectMany(skeleton => skeleton.FindUnworn().Concat(skeleton.FindMisplaced()));
}
