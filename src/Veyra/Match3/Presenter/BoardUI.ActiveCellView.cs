namespace Veyra.Match3;

partial class BoardUI
{
    /// <summary>What draws one cell, and what it keeps for it.</summary>
    public readonly record struct ActiveCellView(BaseCellViewArchetype ViewArchetype, CellViewData ViewData);
}
