namespace Veyra.Match3;

partial class CollectCells_Goal
{
    /// <summary>So many cells of a kind.</summary>
    public record struct TargetCell(BaseCellArchetype? CellArchetype, int RequiredCount)
    {
        public readonly override string ToString() => $"{NameOf(CellArchetype)}: x{RequiredCount}";
    }
}
