namespace Veyra.Match3;

partial class CollectCells_Goal
{
    /// <summary>Counts cells of one kind.</summary>
    public sealed class CellGoalTarget(Goal _goal, TargetCellObject _targetObject, int _targetCount) : GoalTarget(_goal, _targetObject, _targetCount)
    {
        readonly TargetCellObject targetObject = _targetObject;

        /// <summary>
        /// Sums up what the first cells of the kind still need. One cell is added even when none is missing any more, so the
        /// search goes on preferring boards with fewer of them.
        /// </summary>
        public override int GetGoalDistance(BoardState _boardState)
        {
            int required = TargetCount - CurrentCount;
            int distance = 0, found = 0;
            foreach (var cell in _boardState.AllCells)
            {
                if (!ReferenceEquals(cell.CellArchetype, targetObject.Archetype)) continue;
                distance += cell.CellArchetype.GetGoalDistance(cell, _boardState);
                if (++found >= required) break;
            }
            return distance;
        }

        protected override GoalTarget CreateFor(Goal _copy) => new CellGoalTarget(_copy, targetObject, TargetCount);
    }
}
