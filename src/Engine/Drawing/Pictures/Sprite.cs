using System.Numerics;

namespace Engine;

/// <summary>
/// A picture, or part of one, with what is needed to place it. Destroying a sprite that was created in code leaves the picture alone; a
/// sprite whose picture is gone draws nothing.
/// </summary>
public sealed class Sprite : EngineObject
{
    /// <summary>The screen's reference: a board cell is one unit and 108 pixels wide.</summary>
    public const float UsualPixelsPerUnit = 108;

    SliceSource? slices;
    Dictionary<Color, Sprite>? inked;

    /// <param name="part">In the picture's own pixels, from its lower left corner; null shows all.</param>
    /// <param name="pivot">The point placed at the object's position, from (0, 0) at the lower left to (1, 1); the centre if null.</param>
    public Sprite(Picture picture, Rectangle? part = null, Vector2? pivot = null, float pixelsPerUnit = UsualPixelsPerUnit,
        Borders border = default)
    {
        Picture = picture;
        Part = part ?? new(0, 0, picture.Size.X, picture.Size.Y);
        Pivot = pivot ?? new(0.5f, 0.5f);
        PixelsPerUnit = pixelsPerUnit;
        Border = border;
        Name = picture.Name;
    }

    public Picture Picture { get; }

    /// <summary>Whether the picture is destroyed with it, as for sprites loaded from files.</summary>
    internal bool OwnsPicture { get; init; }

    public Rectangle Part { get; }

    public Vector2 Pivot { get; }

    public float PixelsPerUnit { get; }

    public Borders Border { get; }

    /// <summary>Width and height in the picture's own pixels, which are units of the interface.</summary>
    public Vector2 PixelSize => Part.Size;

    /// <summary>Width and height in world units.</summary>
    public Vector2 Size => Part.Size / PixelsPerUnit;

    /// <summary>Its bounds around the pivot, in world units.</summary>
    public Rectangle Bounds => new(-Pivot.X * Size.X, -Pivot.Y * Size.Y, Size.X, Size.Y);

    /// <summary>The sprite stretched to another size in its own pixels, with its borders kept.</summary>
    internal Sprite Stretch(Vector2 size, bool fillsCentre) => (slices ??= new(this)).At(size, fillsCentre);

    /// <summary>
    /// The same drawing with another colour where it leaves one open: clothes, hair, lamps of a group. The caller owns the new
    /// sprite. Bitmaps don't leave any colour open, and stay as they are.
    /// </summary>
    public Sprite WithInk(Color ink) =>
        new(Picture is VectorPicture drawing ? new VectorPicture(drawing.File, ink) : Picture, Part, Pivot, PixelsPerUnit, Border)
        {
            Name = Name,
            OwnsPicture = Picture is VectorPicture,
        };

    /// <summary>Like <see cref="WithInk"/>, but cached for each colour, and destroyed with this sprite.</summary>
    internal Sprite Inked(Color ink)
    {
        inked ??= [];
        return inked.TryGetValue(ink, out var known) ? known : inked[ink] = WithInk(ink);
    }

    /// <summary>One frame of a sprite sheet with equal frames, counted from the upper left, row by row.</summary>
    public Sprite Frame(int columns, int rows, int index)
    {
        float width = Part.Width / columns, height = Part.Height / rows;
        var part = new Rectangle(Part.X + index % columns * width, Part.Top - (index / columns + 1) * height, width, height);
        return new(Picture, part, Pivot, PixelsPerUnit) { Name = Name };
    }

    private protected override void DestroyNow()
    {
        IsDestroyed = true;
        slices?.Drop();
        if (inked is not null)
            foreach (var sprite in inked.Values) Destroy(sprite);
        if (OwnsPicture) Destroy(Picture);
    }
}

/// <summary>The margins of a nine-slice picture that keep their size, in the picture's own pixels.</summary>
public readonly record struct Borders(float Left, float Top, float Right, float Bottom)
{
    public bool IsNone => Left == 0 && Top == 0 && Right == 0 && Bottom == 0;
}

/// <summary>Loads sprites by their address, such as "art/gems/red".</summary>
sealed class SpriteLoader() : ContentLoader<Sprite>(PictureFile.Endings)
{
    public override bool LoadsInBackground => true;

    protected override Sprite Load(ContentFile file) => PictureFile.Read(file.ReadBytes(), file.Path);
}

/// <summary>Finds drawings that load but can't be drawn.</summary>
sealed class DrawingCheck : IContentCheck
{
    public IEnumerable<ContentException> Check()
    {
        foreach (var place in ContentCatalogue.FindAll(_ => { }))
        {
            if (place.Loader is not SpriteLoader) continue;
            ContentException? fault = null;
            try { ((ContentCatalogue.Load(place) as Sprite)?.Picture as VectorPicture)?.Complete(); }
            catch (ContentException found) { fault = found; }
            if (fault != null) yield return fault;
        }
    }
}
