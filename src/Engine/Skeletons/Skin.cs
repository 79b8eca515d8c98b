using System.Numerics;

namespace Engine;

/// <summary>Something that a skeleton wears: pictures for some of its slots. Skins can be combined into others.</summary>
public sealed class Skin(string name)
{
    readonly OrderedDictionary<int, Attachment> bySlot = [];

    internal readonly Dictionary<string, SkinShape> Shapes = [];
    internal readonly Dictionary<int, string> Switches = [];
    internal readonly Dictionary<string, string> Aliases = [];

    public string Name { get; } = name;

    public IReadOnlyList<Attachment> Attachments => bySlot.Values;

    /// <summary>The addresses of all its pictures.</summary>
    public IEnumerable<string> Pictures =>
        Attachments.SelectMany(attachment => attachment.Variants.Values).Select(picture => picture.Address);

    /// <summary>Adds everything from another skin, replacing what is in the same slots.</summary>
    public void AddSkin(Skin other)
    {
        foreach (var attachment in other.Attachments) Put(attachment);
        foreach (var (key, shape) in other.Shapes) Shapes[key] = shape;
        foreach (var (key, value) in other.Switches) Switches[key] = value;
        foreach (var (key, value) in other.Aliases) Aliases[key] = value;
    }

    public void Clear()
    {
        bySlot.Clear();
        Shapes.Clear();
        Switches.Clear();
        Aliases.Clear();
    }

    internal void Put(Attachment attachment) => bySlot[attachment.Slot] = attachment;
}

/// <summary>A skin's pictures for one slot.</summary>
/// <param name="Variants">By the value of the slot's switch; the plain picture is under "".</param>
/// <param name="Ink">Its fixed colour, if it has one.</param>
/// <param name="TakesInk">Whether it takes the colour of its slot.</param>
public sealed record Attachment(int Slot, IReadOnlyDictionary<string, SkeletonPicture> Variants, Color? Ink, bool TakesInk)
{
    internal SkeletonPicture? For(string? variant) =>
        variant == SkeletonRig.Nothing ? null : Variants.GetValueOrDefault(variant ?? "") ?? Variants.GetValueOrDefault("");
}

/// <summary>
/// How a skin transforms the pictures of other skins: stretched from a centre, rotated, then moved. So one smile fits all faces.
/// </summary>
/// <param name="Tilt">In degrees, clockwise; the second of a pair rotates the other way.</param>
public readonly record struct SkinShape(Vector2 Move, Vector2 Stretch, float Tilt)
{
    /// <summary>Reads "x y width height", and the tilt if there is one.</summary>
    public static SkinShape Parse(string text)
    {
        float[] parts = [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(SkeletonMotions.Keys.Number)];
        if (parts.Length is not (4 or 5))
            throw new ContentException($"\"{text}\" isn't a shape: write x y width height, and optionally a tilt.");
        return new(new(parts[0], parts[1]), new(parts[2], parts[3]), parts.ElementAtOrDefault(4));
    }

    internal Matrix3x2 Around(Vector2 centre, bool isSecond) =>
        Matrix3x2.CreateScale(Stretch, centre)
        * Matrix3x2.CreateRotation(float.DegreesToRadians(isSecond ? -Tilt : Tilt), centre)
        * Matrix3x2.CreateTranslation(Move);
}
