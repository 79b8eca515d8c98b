namespace Veyra.Match3;

partial class CollectColourTiles_Goal
{
    /// <summary>A colour of gems that a goal counts.</summary>
    public sealed class TargetTileObject(TileColour _colour) : IGoalTargetObject
    {
        public readonly TileColour Colour = _colour;

        public string CollectedEvent => "StandardColourGoalCollected";

        public Sprite? GetIcon(ViewLibrary _viewLibrary) => _viewLibrary.GetColourTileIcon(Colour);
    }
}
