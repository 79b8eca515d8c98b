namespace Veyra.Match3;

/// <summary>Collect tiles of given kinds: break boxes, bring things down.</summary>
public sealed class CollectTiles_Goal : ComparableGoal<CollectTiles_Goal.TargetTile>
{
    [Authored] internal List<TargetTile> targetTiles = [];

    public override IReadOnlyList<TargetTile> Targets => targetTiles;

    public override List<TargetTile> ModifiableTargets => targetTiles;

    public override bool CompareTargetType(TargetTile first, TargetTile second) => first.TileArchetype == second.TileArchetype;

    public override object? GetTargetData(TargetTile target) => target.TileArchetype.OrNull();

    public override GoalTarget? GetTarget(Tile tile) => Enabled && targetCounts is not null ? FindTarget(tile.TileArchetype) : null;

    public override void CollectTile(Tile tile)
    {
        GetTargets();
        if (tile.GoalCollectable) Count(FindTarget(tile.TileArchetype));
    }

    public override void OnTileMatched(Tile tile, TileMatch match)
    {
        if (CountsRemoval(tile)) CollectTile(tile);
    }

    /// <summary>Matched tiles were counted when they matched.</summary>
    public override void OnTileDestroyed(Tile tile)
    {
        if (tile.State != TileState.Matched && CountsRemoval(tile)) CollectTile(tile);
    }

    public override void OnTileDamaged(Tile tile)
    {
        if (tile.TileArchetype.CollectGoalWhenDamaged) CollectTile(tile);
    }

    public override IEnumerable<GoalDestroyInfo> GetGoalPositions(BoardState boardState)
    {
        if (targetCounts is null) throw new InvalidOperationException("Goal has not been initialised");
        if (!Enabled) yield break;
        foreach (var tile in boardState.AllTiles)
        {
            if (tile.State != TileState.AtRest || tile.Removed || FindTarget(tile.TileArchetype) is not { TargetAccomplished: false })
                continue;
            foreach (var position in tile.TileArchetype.GetGoalDestroyPositions(tile, boardState)) yield return position;
        }
    }

    public override void AddToGoal(BaseFactory factory, int amount)
    {
        if (factory is StandardColour_TileFactory || factory is not TileFactory { tileArchetype: { } kind })
            throw new Exception($"Invalid factory type! {factory}");
        AddTo(new TargetTile(kind, amount));
    }

    public override void UpgradeGoals(Match3Level.ILevelTileCell entry, BaseFactory? toFactory, Match3Level level)
    {
        if (entry.Factory is not TileFactory oldFactory || toFactory is not TileFactory) return;
        Raise(new(oldFactory.tileArchetype, level.GoalContributionOf(entry, toFactory) - level.GoalContributionOf(entry, oldFactory)));
    }

    public override string ToString() =>
        "-Collect Tiles Goal- " + string.Concat(
            targetTiles.Select(target => $"({NameOf(target.TileArchetype)} - {target.RequiredCount}) "));

    private protected override ComparableGoal<TargetTile> CreateCopy(List<TargetTile> targets) =>
        new CollectTiles_Goal { targetTiles = targets };

    private protected override GoalTarget CreateCounter(TargetTile target) =>
        new TileGoalTarget(this, new TargetTileObject(target.TileArchetype!), target.RequiredCount);

    private protected override int RequiredCount(TargetTile target) => target.RequiredCount;

    private protected override TargetTile WithCount(TargetTile target, int count) => target with { RequiredCount = count };

    private protected override int HashOfKind(TargetTile target) => HashOfName(target.TileArchetype);

    private protected override void WriteKind(MemoryStream stream, Match3Level.BinarySerializeData tables, TargetTile target) =>
        WriteArchetype(stream, tables, target.TileArchetype);

    private protected override TargetTile ReadTarget(MemoryStream stream, Match3Level.BinarySerializeData tables, int requiredCount) =>
        new(ReadArchetype<BaseTileArchetype>(stream, tables), requiredCount);

    static bool CountsRemoval(Tile tile) => tile.TileArchetype is { CollectGoalWhenRemoved: true, CollectGoalWhenDamaged: false };

    GoalTarget? FindTarget(ITileArchetype kind)
    {
        for (int i = 0; i < targetCounts!.Length; i++)
            if (ReferenceEquals(countedTargets![i].TileArchetype, kind)) return targetCounts[i];
        return null;
    }

    /// <summary>A number of tiles of one kind.</summary>
    public record struct TargetTile(BaseTileArchetype? TileArchetype, int RequiredCount)
    {
        public readonly override string ToString() => $"{NameOf(TileArchetype)}: x{RequiredCount}";
    }

    /// <summary>A kind of tile that a goal counts.</summary>
    public sealed class TargetTileObject(BaseTileArchetype archetype) : IGoalTargetObject
    {
        public readonly BaseTileArchetype Archetype = archetype;

        public string CollectedEvent => Archetype.OnGoalCollectedEvent;

        public Sprite? GetIcon(ViewLibrary viewLibrary) => viewLibrary.GetArchetypeIcon(Archetype);
    }

    /// <summary>Counts tiles of one kind.</summary>
    public sealed class TileGoalTarget(Goal goal, TargetTileObject targetObject, int targetCount)
        : GoalTarget(goal, targetObject, targetCount)
    {
        readonly TargetTileObject targetObject = targetObject;

        /// <summary>Adds up what the first tiles of the kind still need; with none on the board, each missing one counts as 1.</summary>
        public override int GetGoalDistance(BoardState boardState)
        {
            int required = TargetCount - CurrentCount;
            if (required < 1) return 0;
            int distance = 0, found = 0;
            foreach (var tile in boardState.AllTiles)
            {
                if (!ReferenceEquals(tile.TileArchetype, targetObject.Archetype)) continue;
                distance += tile.TileArchetype.GetGoalDistance(tile, boardState, required);
                if (++found >= required || tile.TileArchetype.HasSharedGoalDistance) break;
            }
            return found > 0 ? distance : required;
        }

        protected override GoalTarget CreateFor(Goal copy) => new TileGoalTarget(copy, targetObject, TargetCount);
    }
}
