namespace Veyra.Match3;

partial class HealthSprite_TileViewArchetype
{
    /// <summary>A picture, and the highest health that it shows.</summary>
    public struct HealthSprite
    {
        public int Health;
        public Sprite? Sprite;
    }
}
