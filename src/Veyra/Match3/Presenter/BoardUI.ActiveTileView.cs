namespace Veyra.Match3;

partial class BoardUI
{
    /// <summary>What draws one tile, and what it keeps for it.</summary>
    public readonly record struct ActiveTileView(BaseTileViewArchetype ViewArchetype, TileViewData ViewData);
}
