namespace Veyra.Match3;

partial class CollectTiles_Goal
{
    /// <summary>Counts tiles of one kind.</summary>
    public sealed class TileGoalTarget(Goal _goal, TargetTileObject _targetObject, int _targetCount) : GoalTarget(_goal, _targetObject, _targetCount)
    {
        readonly TargetTileObject targetObject = _targetObject;

        /// <summary>Sums up what the first tiles of the kind still need; with none on the board, each missing one counts 1.</summary>
        public override int GetGoalDistance(BoardState _boardState)
        {
            int required = TargetCount - CurrentCount;
            if (required < 1) return 0;
            int distance = 0, found = 0;
            foreach (var tile in _boardState.AllTiles)
            {
                if (!ReferenceEquals(tile.TileArchetype, targetObject.Archetype)) continue;
                distance += tile.TileArchetype.GetGoalDistance(tile, _boardState, required);
                if (++found >= required || tile.TileArchetype.HasSharedGoalDistance) break;
            }
            return found > 0 ? distance : required;
        }

        protected override GoalTarget CreateFor(Goal _copy) => new TileGoalTarget(_copy, targetObject, TargetCount);
    }
}
