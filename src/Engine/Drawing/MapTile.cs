namespace Engine;

/// <summary>One square of a tile map. It is mirrored first and then turned, in degrees counter-clockwise.</summary>
public readonly record struct MapTile(Sprite Sprite, float Rotation = 0, bool FlipX = false, bool FlipY = false)
{
    /// <summary>Multiplies the picture's colours.</summary>
    public Color Color { get; init; } = Color.White;
}
