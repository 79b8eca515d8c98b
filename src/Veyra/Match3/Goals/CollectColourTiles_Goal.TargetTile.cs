namespace Veyra.Match3;

partial class CollectColourTiles_Goal
{
    /// <summary>So many gems of a colour.</summary>
    public record struct TargetTile(TileColour Colour, int RequiredCount)
    {
        public readonly override string ToString() => $"{Colour}: x{RequiredCount}";
    }
}
