using System.Numerics;

namespace Engine;

/// <summary>
/// Pictures on a grid. The cell (x, y) spans (x, y) to (x + 1, y + 1) times the cell size, relative to the object's position: a map
/// at (-0.5, -0.5) has its cells' centres on whole numbers.
/// </summary>
public sealed class TileMap : Visual
{
    readonly Dictionary<Int2, MapTile> tiles = [];
    Rectangle? bounds;

    public Vector2 CellSize = Vector2.One;

    /// <summary>The cells that have a picture.</summary>
    public IReadOnlyDictionary<Int2, MapTile> Tiles => tiles;

    public override Rectangle? LocalBounds => bounds ??= FindBounds();

    public MapTile? this[Int2 cell]
    {
        get => tiles.TryGetValue(cell, out var tile) ? tile : null;
        set
        {
            if (value is { } tile) tiles[cell] = tile;
            else tiles.Remove(cell);
            bounds = null;
        }
    }

    public void Clear()
    {
        tiles.Clear();
        bounds = null;
    }

    protected internal override void OnDestroy()
    {
        Clear();
        tiles.TrimExcess();     // somebody may keep the map
    }

    public Int2 WorldToCell(Vector3 world)
    {
        var local = Transform.InverseTransformPoint(world);
        return new((int)MathF.Floor(local.X / CellSize.X), (int)MathF.Floor(local.Y / CellSize.Y));
    }

    /// <summary>The centre of a cell.</summary>
    public Vector3 CellToWorld(Int2 cell) => Transform.TransformPoint(new((cell.X + 0.5f) * CellSize.X, (cell.Y + 0.5f) * CellSize.Y, 0));

    protected internal override void Paint(Painter painter)
    {
        var map = Transform.LocalToWorld;
        painter.JoinsNeighbours = true;
        foreach (var (cell, tile) in tiles)
        {
            var centre = Matrix4x4.CreateTranslation((cell.X + 0.5f) * CellSize.X, (cell.Y + 0.5f) * CellSize.Y, 0);
            painter.Enter(tile.Rotation == 0 ? centre * map : Matrix4x4.CreateRotationZ(tile.Rotation * (MathF.PI / 180)) * centre * map);
            painter.DrawSprite(tile.Sprite, Rectangle.Around(default, tile.Sprite == null ? default : tile.Sprite.Size), tile.Color * Color,
                tile.FlipX, tile.FlipY, Material);
        }
        painter.JoinsNeighbours = false;
    }

    Rectangle FindBounds()
    {
        Rectangle? all = null;
        foreach (var (cell, tile) in tiles)
        {
            if (tile.Sprite == null) continue;
            // A rotated picture reaches at most as far as its diagonal.
            float reach = tile.Rotation % 90 == 0 ? Math.Max(tile.Sprite.Size.X, tile.Sprite.Size.Y) : tile.Sprite.Size.Length();
            var own = Rectangle.Around((new Vector2(cell.X, cell.Y) + new Vector2(0.5f)) * CellSize, new(reach));
            all = all?.Union(own) ?? own;
        }
        return all ?? default;
    }
}

/// <summary>One cell of a tile map. It is mirrored first and then rotated, in degrees counter-clockwise.</summary>
public readonly record struct MapTile(Sprite Sprite, float Rotation = 0, bool FlipX = false, bool FlipY = false)
{
    /// <summary>Multiplies the picture's colours.</summary>
    public Color Color { get; init; } = Color.White;
}
