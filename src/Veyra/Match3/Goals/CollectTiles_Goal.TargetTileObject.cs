namespace Veyra.Match3;

partial class CollectTiles_Goal
{
    /// <summary>A kind of tiles that a goal counts.</summary>
    public sealed class TargetTileObject(BaseTileArchetype archetype) : IGoalTargetObject
    {
        public readonly BaseTileArchetype Archetype = archetype;

        public string CollectedEvent => Archetype.OnGoalCollectedEvent;

        public Sprite? GetIcon(ViewLibrary _viewLibrary) => _viewLibrary.GetArchetypeIcon(Archetype);
    }
}
