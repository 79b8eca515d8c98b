namespace Engine;

/// <summary>The bones of a skeleton and the slots in which pictures hang on them. Figures of different build may share it.</summary>
public sealed class SkeletonRig : SettingsAsset
{
    /// <summary>A part that turns around its pivot and takes its children along.</summary>
    public sealed class Bone
    {
        public string Name = "";

        /// <summary>A bone further up in the list; empty for the root.</summary>
        public string Parent = "";

        /// <summary>It goes where its parent takes it, but hangs straight down.</summary>
        public bool Hangs;

        /// <summary>It goes along when the figure is stretched, but isn't stretched itself.</summary>
        public bool KeepsSize;

        [NotAuthored] public int ParentIndex { get; internal set; }
    }

    /// <summary>A place for one picture.</summary>
    public sealed class Slot
    {
        public string Name = "", Bone = "";

        /// <summary>
        /// The groups of parts that fill it. Of the part "top.shirt", which is of the group "top", it takes the picture
        /// "top.shirt", or "top.shirt.torso" if its piece is "torso".
        /// </summary>
        public string[] Groups = [];
        public string Piece = "";

        /// <summary>Its pictures are drawn for another bone, from whose pivot they are moved here: one shoe serves both feet.</summary>
        public string DrawnFor = "";
        public bool Mirrored;

        /// <summary>Its pictures have a canvas of their own, whose middle lies on the pivot: what a hand holds.</summary>
        public bool Centred;

        /// <summary>While this switch says "open", the slot shows "hand@open" for "hand" if that exists; "none" empties it.</summary>
        public string Switch = "";

        /// <summary>The shapes that skins may give it, in the order in which they work.</summary>
        public string[] Shapes = [];

        /// <summary>The slot whose colour it takes, whichever skin fills it.</summary>
        public string InkOf = "";

        /// <summary>What it makes of that colour: a partner from this list, or else the colour times <see cref="Shade"/>.</summary>
        public Dictionary<Color, Color> Partners = [];
        public float Shade = 1;

        internal int BoneIndex, DrawnForIndex, SwitchIndex, InkIndex;

        internal Color Mix(Color ink) => Partners.TryGetValue(ink, out var partner) ? partner : ink * new Color(Shade, Shade, Shade);
    }

    /// <summary>The values of a switch that show its slots' plain pictures, and that empty them.</summary>
    public const string Plain = "plain", Nothing = "none";

    /// <summary>Parents before their children.</summary>
    public List<Bone> Bones = [];

    /// <summary>From back to front.</summary>
    public List<Slot> Slots = [];

    /// <summary>What switches say while no skin and no animation sets them.</summary>
    public Dictionary<string, string> Switches = [];

    internal string[] SwitchNames = [];

    /// <exception cref="ContentException">There is no such bone.</exception>
    public int IndexOfBone(string name) => IndexOf("bone", name, [.. Bones.Select(bone => bone.Name)]);

    /// <exception cref="ContentException">There is no such slot.</exception>
    public int IndexOfSlot(string name) => IndexOf("slot", name, [.. Slots.Select(slot => slot.Name)]);

    internal int IndexOfSwitch(string name) => IndexOf("switch", name, SwitchNames);

    protected internal override void OnLoaded()
    {
        SwitchNames = [.. Slots.Select(slot => slot.Switch).Where(name => name.Length > 0).Distinct()];
        foreach (var (index, bone) in Bones.Index())
        {
            bone.ParentIndex = bone.Parent.Length > 0 ? IndexOfBone(bone.Parent) : -1;
            if (bone.ParentIndex >= index) throw new ContentException($"The bone {bone.Name} must come after its parent {bone.Parent}.");
        }
        foreach (var (index, slot) in Slots.Index())
        {
            slot.BoneIndex = IndexOfBone(slot.Bone);
            slot.DrawnForIndex = slot.DrawnFor.Length > 0 ? IndexOfBone(slot.DrawnFor) : slot.BoneIndex;
            slot.SwitchIndex = slot.Switch.Length > 0 ? IndexOfSwitch(slot.Switch) : -1;
            slot.InkIndex = slot.InkOf.Length > 0 ? IndexOfSlot(slot.InkOf) : index;
        }
    }

    static int IndexOf(string kind, string name, string[] names) => Array.IndexOf(names, name) is >= 0 and int index
        ? index
        : throw new ContentException($"The skeleton has no {kind} \"{name}\".{NearestName.Suggest(name, names)}");
}
