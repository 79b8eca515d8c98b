using System.Numerics;

namespace Engine;

/// <summary>
/// A figure in its current pose, with what it wears. Its space has the units of the figure's canvas, y pointing up, and the pivot
/// of the first bone as its origin.
/// </summary>
public sealed class Skeleton
{
    /// <summary>How one slot is shown.</summary>
    public sealed class Slot
    {
        /// <summary>Replaces <c>currentColor</c> in its picture; null keeps the file's colour.</summary>
        public Color? Ink;

        /// <summary>Multiplies the picture's colours.</summary>
        public Color Color = Color.White;

        /// <summary>Changes the picture's colours after its ink. Shaders that do more than that aren't supported on figures.</summary>
        public Material? Material;

        internal Attachment? Attachment;

        /// <summary>The picture's transform from the skin's shapes; the second is for the right half of a pair.</summary>
        internal Matrix3x2 Place, SecondPlace;

        /// <summary>Where a pair is split in two; null for anything else.</summary>
        internal float? Seam;
    }

    readonly Slot[] slots;
    readonly SkeletonPose pose;

    /// <summary>For each bone, the transform of its children, and that of its own pictures.</summary>
    readonly Matrix3x2[] carried, drawn;
    readonly string?[] skinSwitches;
    Dictionary<string, string> aliases = [];

    public Skeleton(SkeletonData data)
    {
        Data = data;
        slots = [.. data.Rig.Slots.Select(_ => new Slot())];
        pose = new(data.Rig);
        (carried, drawn, Bends) = (new Matrix3x2[data.Pivots.Length], new Matrix3x2[data.Pivots.Length], new float[data.Pivots.Length]);
        skinSwitches = new string?[data.Rig.SwitchNames.Length];
    }

    public SkeletonData Data { get; }

    /// <summary>In the same order as the rig's.</summary>
    public IReadOnlyList<Slot> Slots => slots;

    /// <summary>Negative values mirror it.</summary>
    public float ScaleX { get; set; } = 1;

    public float ScaleY { get; set; } = 1;

    /// <summary>Makes the figure broader and taller, except for the bones that keep their size.</summary>
    public Vector2 Build { get; set; } = Vector2.One;

    /// <summary>For each bone, degrees to add to every pose, for instance for somebody who stoops.</summary>
    public float[] Bends { get; }

    /// <summary>Puts the skin on as it is now: call this again after changing it. Null takes everything off.</summary>
    public void SetSkin(Skin? skin)
    {
        foreach (var slot in slots) slot.Attachment = null;
        foreach (var attachment in skin?.Attachments ?? [])
        {
            slots[attachment.Slot].Attachment = attachment;
            Shape(slots[attachment.Slot], Data.Rig.Slots[attachment.Slot], skin!);
        }
        foreach (var (index, name) in Data.Rig.SwitchNames.Index())
            skinSwitches[index] = skin?.Switches.GetValueOrDefault(index) ?? Data.Rig.Switches.GetValueOrDefault(name);
        aliases = new(skin?.Aliases ?? []);
    }

    /// <summary>Takes the state's current pose.</summary>
    public void Pose(AnimationState state)
    {
        state.Apply(pose);
        var origin = Data.Pivots[0];
        var stretch = Matrix3x2.CreateScale(Build, origin);
        var toOwn = Matrix3x2.CreateTranslation(-origin) * Matrix3x2.CreateScale(ScaleX, ScaleY);
        for (int i = 0; i < carried.Length; i++)
        {
            var (bone, pivot) = (Data.Rig.Bones[i], Data.Pivots[i]);
            var own = pose.Of(i);
            var move = new Vector2(own[SkeletonPose.X], own[SkeletonPose.Y]);
            // A shortened parent pulls this joint towards its own.
            if (bone.ParentIndex >= 0) move.Y += (pivot.Y - Data.Pivots[bone.ParentIndex].Y) * pose.Of(bone.ParentIndex)[SkeletonPose.Long];
            var placed = Matrix3x2.CreateScale(1, 1 + own[SkeletonPose.Tall], pivot)
                * Matrix3x2.CreateRotation(float.DegreesToRadians(own[SkeletonPose.Turn] + Bends[i]), pivot)
                * Matrix3x2.CreateTranslation(move);
            if (bone.ParentIndex >= 0) placed *= carried[bone.ParentIndex];
            var joint = Vector2.Transform(pivot, placed);
            carried[i] = placed = bone.Hangs ? Matrix3x2.CreateTranslation(joint - pivot) : placed;
            placed *= bone.KeepsSize ? Matrix3x2.CreateTranslation(Vector2.Transform(joint, stretch) - joint) : stretch;
            drawn[i] = Matrix3x2.CreateScale(1, 1 + own[SkeletonPose.Long], pivot) * placed * toOwn;
        }
    }

    /// <summary>Where a bone's pivot was in the last pose.</summary>
    public Vector2 PlaceOf(string bone)
    {
        int index = Data.Rig.IndexOfBone(bone);
        return Vector2.Transform(Data.Pivots[index], drawn[index]) * new Vector2(1, -1);
    }

    /// <summary>The picture that a slot showed in the last pose.</summary>
    public SkeletonPicture? PictureOf(int slot)
    {
        int index = Data.Rig.Slots[slot].SwitchIndex;
        string? variant = index < 0 ? null : pose.Switches[index] ?? skinSwitches[index];
        return slots[slot].Attachment?.For(variant is null ? null : aliases.GetValueOrDefault(variant, variant));
    }

    /// <summary>The colour that a slot's picture is drawn in; null for that of its file.</summary>
    public Color? InkOf(int slot)
    {
        var rule = Data.Rig.Slots[slot];
        if (rule.InkIndex != slot) return slots[rule.InkIndex].Ink is { } ink ? rule.Mix(ink) : null;
        return slots[slot].Attachment is { TakesInk: false } fixedInk ? fixedInk.Ink : slots[slot].Ink;
    }

    /// <summary>Transforms from the canvas to the skeleton's space, but with y pointing down.</summary>
    internal ref readonly Matrix3x2 MatrixOf(int bone) => ref drawn[bone];

    void Shape(Slot slot, SkeletonRig.Slot rule, Skin skin)
    {
        var from = Data.Pivots[rule.DrawnForIndex];
        slot.Place = slot.SecondPlace = Matrix3x2.CreateScale(rule.Mirrored ? -1 : 1, 1, from)
            * Matrix3x2.CreateTranslation(Data.Pivots[rule.BoneIndex] - from);
        slot.Seam = null;
        foreach (string name in rule.Shapes)
        {
            if (!skin.Shapes.TryGetValue(name, out var shape)) continue;
            var centres = Data.CentresOf(name);
            slot.Place *= shape.Around(centres[0], false);
            slot.SecondPlace *= shape.Around(centres[^1], centres.Length > 1);
            if (centres.Length > 1) slot.Seam = (centres[0].X + centres[1].X) / 2;
        }
    }
}
