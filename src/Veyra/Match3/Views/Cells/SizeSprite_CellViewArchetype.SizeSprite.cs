namespace Veyra.Match3;

partial class SizeSprite_CellViewArchetype
{
    /// <summary>The picture for cells of one size.</summary>
    public struct SizeSprite
    {
        public Int2 Size;
        public Sprite? Sprite;
    }
}
