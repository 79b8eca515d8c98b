namespace Veyra.Match3;

partial class CollectTiles_Goal
{
    /// <summary>So many tiles of a kind.</summary>
    public record struct TargetTile(BaseTileArchetype? TileArchetype, int RequiredCount)
    {
        public readonly override string ToString() => $"{NameOf(TileArchetype)}: x{RequiredCount}";
    }
}
