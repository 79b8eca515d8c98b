namespace Veyra.Match3;

partial class Wildcard_BoosterArchetype
{
    /// <summary>A gem that is being repainted: already without a colour, but with the looks of its old one.</summary>
    readonly record struct WildcardTileData(Tile Tile, IWildcardView View);
}
