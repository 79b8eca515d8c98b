namespace Veyra.Match3;

partial class CollectCells_Goal
{
    /// <summary>A kind of cells that a goal counts.</summary>
    public sealed class TargetCellObject(BaseCellArchetype _archetype) : IGoalTargetObject
    {
        public readonly BaseCellArchetype Archetype = _archetype;

        public string CollectedEvent => Archetype.OnGoalCollectedEvent;

        public Sprite? GetIcon(ViewLibrary _viewLibrary) => _viewLibrary.GetArchetypeIcon(Archetype);
    }
}
