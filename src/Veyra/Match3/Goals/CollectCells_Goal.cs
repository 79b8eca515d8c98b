namespace Veyra.Match3;

/// <summary>Collect cells of given kinds: open locks, uncover carpets.</summary>
public sealed class CollectCells_Goal : ComparableGoal<CollectCells_Goal.TargetCell>
{
    [Authored] internal List<TargetCell> targetCells = [];

    public override IReadOnlyList<TargetCell> Targets => targetCells;

    public override List<TargetCell> ModifiableTargets => targetCells;

    public override bool CompareTargetType(TargetCell _first, TargetCell _second) => _first.CellArchetype == _second.CellArchetype;

    public override object? GetTargetData(TargetCell _target) => _target.CellArchetype.OrNull();

    public override GoalTarget? GetTarget(Cell _cell) => Enabled && targetCounts is not null ? FindTarget(_cell.CellArchetype) : null;

    public override void CollectCell(Cell _cell)
    {
        GetTargets();
        Count(FindTarget(_cell.CellArchetype));
    }

    public override void OnCellDestroyed(Cell _cell)
    {
        if (!_cell.CellArchetype.CollectGoalWhenDamaged) CollectCell(_cell);
    }

    public override void OnCellDamaged(Cell _cell)
    {
        if (_cell.CellArchetype.CollectGoalWhenDamaged) CollectCell(_cell);
    }

    public bool CellRequired(Cell _cell) => GetTarget(_cell) is { TargetAccomplished: false };

    public override bool GoalAtPosition(BoardState _boardState, Int2 _position)
    {
        if (!Enabled || !_boardState.Tiles.Contains(_position)) return false;
        foreach (var cell in _boardState.Cells.At(_position))
            if (cell is not null && CellRequired(cell)) return true;
        return false;
    }

    public override IEnumerable<GoalDestroyInfo> GetGoalPositions(BoardState _boardState)
    {
        if (targetCounts is null) throw new InvalidOperationException("Goal has not been initialised");
        if (!Enabled) yield break;
        foreach (var cell in _boardState.AllCells)
        {
            if (cell.State == CellState.Destroyed || FindTarget(cell.CellArchetype) is not { TargetAccomplished: false }) continue;
            foreach (var position in cell.CellArchetype.GetGoalDestroyPositions(cell, _boardState)) yield return position;
        }
    }

    public override void AddToGoal(BaseFactory _factory, int _amount)
    {
        if (_factory is not CellFactory { cellArchetype: { } kind }) throw new Exception("Invalid factory type!");
        AddTo(new TargetCell(kind, _amount));
    }

    public override void UpgradeGoals(Match3Level.ILevelTileCell _entry, BaseFactory? _toFactory, Match3Level _level)
    {
        if (_entry.Factory is not Standard_CellFactory oldFactory || _toFactory == null) return;
        Raise(new(oldFactory.cellArchetype, _level.GoalContributionOf(_entry, _toFactory) - _level.GoalContributionOf(_entry, oldFactory)));
    }

    public override string ToString() =>
        "-Collect Cells Goal- " + string.Concat(
            targetCells.Select(target => $"({NameOf(target.CellArchetype)} - {target.RequiredCount}) "));

    private protected override ComparableGoal<TargetCell> CreateCopy(List<TargetCell> targets) =>
        new CollectCells_Goal { targetCells = targets };

    private protected override GoalTarget CreateCounter(TargetCell target) =>
        new CellGoalTarget(this, new TargetCellObject(target.CellArchetype!), target.RequiredCount);

    private protected override int RequiredCount(TargetCell target) => target.RequiredCount;

    private protected override TargetCell WithCount(TargetCell target, int count) => target with { RequiredCount = count };

    private protected override int HashOfKind(TargetCell target) => HashOfName(target.CellArchetype);

    private protected override void WriteKind(MemoryStream stream, Match3Level.BinarySerializeData tables, TargetCell target) =>
        WriteArchetype(stream, tables, target.CellArchetype);

    private protected override TargetCell ReadTarget(MemoryStream stream, Match3Level.BinarySerializeData tables, int requiredCount) =>
        new(ReadArchetype<BaseCellArchetype>(stream, tables), requiredCount);

    GoalTarget? FindTarget(ICellArchetype kind)
    {
        for (int i = 0; i < targetCounts!.Length; i++)
            if (ReferenceEquals(countedTargets![i].CellArchetype, kind)) return targetCounts[i];
        return null;
    }

    /// <summary>Counts cells of one kind.</summary>
    public sealed class CellGoalTarget(Goal _goal, TargetCellObject _targetObject, int _targetCount)
        : GoalTarget(_goal, _targetObject, _targetCount)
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

    /// <summary>So many cells of a kind.</summary>
    public record struct TargetCell(BaseCellArchetype? CellArchetype, int RequiredCount)
    {
        public readonly override string ToString() => $"{NameOf(CellArchetype)}: x{RequiredCount}";
    }

    /// <summary>A kind of cells that a goal counts.</summary>
    public sealed class TargetCellObject(BaseCellArchetype _archetype) : IGoalTargetObject
    {
        public readonly BaseCellArchetype Archetype = _archetype;

        public string CollectedEvent => Archetype.OnGoalCollectedEvent;

        public Sprite? GetIcon(ViewLibrary _viewLibrary) => _viewLibrary.GetArchetypeIcon(Archetype);
    }
}
