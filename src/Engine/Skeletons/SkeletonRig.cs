namespace Engine;

/// <summary>The bones of a skeleton, and the slots that attach pictures to them. Figures of different build may share it.</summary>
public sealed class SkeletonRig : SettingsAsset
{
    /// <summary>A part that rotates around its pivot and moves its children with it.</summary>
    public sealed class Bone
    {
        public string Name = "";

        /// <summary>A bone earlier in the list; empty for the root.</summary>
        public string Parent = "";

        /// <summary>It moves with its parent, but always hangs straight down.</summary>
        public bool Hangs;

        /// <summary>It moves when the figure is stretched, but isn't stretched itself.</summary>
        public bool KeepsSize;

        [NotAuthored] public int ParentIndex { get; internal set; }
    }

    /// <summary>A place for one picture.</summary>
    public sealed class Slot
    {
        public string Name = "", Bone = "";

        /// <summary>
        /// The groups of parts that fill it. From the part "top.shirt" in the group "top" it takes the picture "top.shirt", or
        /// "top.shirt.torso" if its piece is "torso".
        /// </summary>
        public string[] Groups = [];
        public string Piece = "";

        /// <summary>If its pictures are drawn for another bone, they are moved here from that pivot: one shoe fits both feet.</summary>
        public string DrawnFor = "";
        public bool Mirrored;

        /// <summary>Its pictures have canvases of their own, centred on the pivot, as for things that a hand holds.</summary>
        public bool Centred;

        /// <summary>While this switch is "open", the slot shows "hand@open" instead of "hand" if that exists; "none" empties it.</summary>
        public string Switch = "";

        /// <summary>The shapes that skins may apply to it, in order.</summary>
        public string[] Shapes = [];

        /// <summary>The slot whose colour it takes, whichever skin fills it.</summary>
        public string InkOf = "";

        /// <summary>Turns that colour into its partner in this list, or else multiplies it by <see cref="Shade"/>.</summary>
        public Dictionary<Color, Color> Partners = [];
        public float Shade = 1;

        internal int BoneIndex, DrawnForIndex, SwitchIndex, InkIndex;

        internal Color Mix(Color ink) => Partners.TryGetValue(ink, out var partner) ? partner : ink * new Color(Shade, Shade, Shade);
    }

    /// <summary>The switch values that show the slots' plain pictures, and that empty the slots.</summary>
    public const string Plain = "plain", Nothing = "none";

    /// <summary>Parents before their children.</summary>
    public List<Bone> Bones = [];

    /// <summary>From back to front.</summary>
    public List<Slot> Slots = [];

    /// <summary>Values of switches that no skin or animation sets.</summary>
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
