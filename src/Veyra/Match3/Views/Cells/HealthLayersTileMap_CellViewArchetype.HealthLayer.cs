namespace Veyra.Match3;

partial class HealthLayersTileMap_CellViewArchetype
{
    /// <summary>A layer that is there as long as the cell has so much health.</summary>
    public struct HealthLayer
    {
        public int Health;
        public Sprite? Tile;
        public SortingLayer SortingLayer;
        public int OrderInLayer;
    }
}
