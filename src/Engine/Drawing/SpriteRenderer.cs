using System.Numerics;

namespace Engine;

/// <summary>Shows a sprite in the world, at its own size or at a given one.</summary>
public sealed class SpriteRenderer : Visual
{
    public Sprite? Sprite;

    /// <summary>Mirror it around its pivot.</summary>
    public bool FlipX, FlipY;

    public SpriteDrawMode DrawMode;

    /// <summary>In world units, for every mode but <see cref="SpriteDrawMode.Simple"/>.</summary>
    public Vector2 Size = Vector2.One;

    public override Rectangle? LocalBounds
    {
        get
        {
            if (Sprite == null) return default(Rectangle);
            var size = DrawMode == SpriteDrawMode.Simple ? Sprite.Size : Size;
            float x = FlipX ? 1 - Sprite.Pivot.X : Sprite.Pivot.X, y = FlipY ? 1 - Sprite.Pivot.Y : Sprite.Pivot.Y;
            return new(-x * size.X, -y * size.Y, size.X, size.Y);
        }
    }

    protected internal override void Paint(Painter painter)
    {
        if (Sprite == null) return;
        var at = LocalBounds!.Value;
        if (DrawMode == SpriteDrawMode.Sliced) painter.DrawSliced(Sprite, at, Color, 1 / Sprite.PixelsPerUnit, material: Material);
        else if (DrawMode == SpriteDrawMode.Tiled) painter.DrawTiled(Sprite, at, Color, 1 / Sprite.PixelsPerUnit, Material);
        else painter.DrawSprite(Sprite, at, Color, FlipX, FlipY, Material);
    }
}

/// <summary>How a sprite fills a size that isn't its own.</summary>
public enum SpriteDrawMode { Simple, Sliced, Tiled }

/// <summary>
/// Clips visuals that ask for it (<see cref="Visual.MaskInteraction"/>) to the inside or the outside of its sprite. All masks that a
/// camera sees are combined; within a sorting group that has masks of its own, only those apply.
/// </summary>
public sealed class SpriteMask : Component
{
    public Sprite? Sprite;
}

/// <summary>How a visual reacts to the sprite masks that its camera sees.</summary>
public enum MaskInteraction { None, VisibleInsideMask, VisibleOutsideMask }
