namespace Veyra.Match3;

/// <summary>Collect cells of given kinds: open locks, uncover carpets.</summary>
public sealed class CollectCells_Goal : ComparableGoal<CollectCells_Goal.TargetCell>
{
    [Authored] internal List<TargetCell> targetCells = [];

    public override IReadOnlyList<TargetCell> Targets => targetCells;

    public override List<TargetCell> ModifiableTargets => targetCells;

    public override bool CompareTargetType(TargetCell first, TargetCell second) => first.CellArchetype == second.CellArchetype;

    public override object? GetTargetData(TargetCell target) => target.CellArchetype.OrNull();

    public override GoalTarget? GetTarget(Cell cell) => Enabled && targetCounts is not null ? FindTarget(cell.CellArchetype) : null;

    public override void CollectCell(Cell cell)
    {
        GetTargets();
        Count(FindTarget(cell.CellArchetype));
    }

    public override void OnCellDestroyed(Cell cell)
    {
        if (!cell.CellArchetype.CollectGoalWhenDamaged) CollectCell(cell);
    }

    public override void OnCellDamaged(Cell cell)
    {
        if (cell.CellArchetype.CollectGoalWhenDamaged) CollectCell(cell);
    }

    public bool CellRequired(Cell cell) => GetTarget(cell) is { TargetAccomplished: false };

    public override bool GoalAtPosition(BoardState boardState, Int2 position)
    {
        if (!Enabled || !boardState.Tiles.Contains(position)) return false;
        foreach (var cell in boardState.Cells.At(position))
            if (cell is not null && CellRequired(cell)) return true;
        return false;
    }

    public override IEnumerable<GoalDestroyInfo> GetGoalPositions(BoardState boardState)
    {
        if (targetCounts is null) throw new InvalidOperationException("Goal has not been initialised");
        if (!Enabled) yield break;
        foreach (var cell in boardState.AllCells)
        {
            if (cell.State == CellState.Destroyed || FindTarget(cell.CellArchetype) is not { TargetAccomplished: false }) continue;
            foreach (var position in cell.CellArchetype.GetGoalDestroyPositions(cell, boardState)) yield return position;
        }
    }

    public override void AddToGoal(BaseFactory factory, int amount)
    {
        if (factory is not CellFactory { cellArchetype: { } kind }) throw new Exception("Invalid factory type!");
        AddTo(new TargetCell(kind, amount));
    }

    public override void UpgradeGoals(Match3Level.ILevelTileCell entry, BaseFactory? toFactory, Match3Level level)
    {
        if (entry.Factory is not Standard_CellFactory oldFactory || toFactory == null) return;
        Raise(new(oldFactory.cellArchetype, level.GoalContributionOf(entry, toFactory) - level.GoalContributionOf(entry, oldFactory)));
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
    public sealed class CellGoalTarget(Goal goal, TargetCellObject targetObject, int targetCount)
        : GoalTarget(goal, targetObject, targetCount)
    {
        readonly TargetCellObject targetObject = targetObject;

        /// <summary>
        /// Adds up what the first cells of the kind still need. One cell is included even when none is missing any more, so that
        /// the search keeps preferring boards with fewer of them.
        /// </summary>
        public override int GetGoalDistance(BoardState boardState)
        {
            int required = TargetCount - CurrentCount;
            int distance = 0, found = 0;
            foreach (var cell in boardState.AllCells)
            {
                if (!ReferenceEquals(cell.CellArchetype, targetObject.Archetype)) continue;
                distance += cell.CellArchetype.GetGoalDistance(cell, boardState);
                if (++found >= required) break;
            }
            return distance;
        }

        protected override GoalTarget CreateFor(Goal copy) => new CellGoalTarget(copy, targetObject, TargetCount);
    }

    /// <summary>A number of cells of one kind.</summary>
    public record struct TargetCell(BaseCellArchetype? CellArchetype, int RequiredCount)
    {
        public readonly override string ToString() => $"{NameOf(CellArchetype)}: x{RequiredCount}";
    }

    /// <summary>A kind of cell that a goal counts.</summary>
    public sealed class TargetCellObject(BaseCellArchetype archetype) : IGoalTargetObject
    {
        public readonly BaseCellArchetype Archetype = archetype;

        public string CollectedEvent => Archetype.OnGoalCollectedEvent;

        public Sprite? GetIcon(ViewLibrary viewLibrary) => viewLibrary.GetArchetypeIcon(Archetype);
    }
}
