namespace Veyra.Match3;

partial class CollectTiles_Goal
{
    /// <summary>A kind of tiles that a goal counts.</summary>
    public sealed class TargetTileObject(BaseTileArchetype _archetype) : IGoalTargetObject
    {
        public readonly BaseTileArchetype Archetype = _archetype;

        public string CollectedEvent => Archetype.OnGoalCollectedEvent;

        public Sprite? GetIcon(ViewLibrary _viewLibrary) => _viewLibrary.GetArchetypeIcon(Archetype);
    }
}
