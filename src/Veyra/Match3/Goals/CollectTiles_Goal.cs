namespace Veyra.Match3;

/// <summary>Collect tiles of given kinds: break boxes, bring things down.</summary>
public sealed class CollectTiles_Goal : ComparableGoal<CollectTiles_Goal.TargetTile>
{
    [Authored] internal List<TargetTile> targetTiles = [];

    public override IReadOnlyList<TargetTile> Targets => targetTiles;

    public override List<TargetTile> ModifiableTargets => targetTiles;

    public override bool CompareTargetType(TargetTile _first, TargetTile _second) => _first.TileArchetype == _second.TileArchetype;

    public override object? GetTargetData(TargetTile _target) => _target.TileArchetype.OrNull();

    public override GoalTarget? GetTarget(Tile _tile) => Enabled && targetCounts is not null ? FindTarget(_tile.TileArchetype) : null;

    public override void CollectTile(Tile _tile)
    {
        GetTargets();
        if (_tile.GoalCollectable) Count(FindTarget(_tile.TileArchetype));
    }

    public override void OnTileMatched(Tile _tile, TileMatch _match)
    {
        if (CountsRemoval(_tile)) CollectTile(_tile);
    }

    /// <summary>Matched tiles were counted when they matched.</summary>
    public override void OnTileDestroyed(Tile _tile)
    {
        if (_tile.State != TileState.Matched && CountsRemoval(_tile)) CollectTile(_tile);
    }

    public override void OnTileDamaged(Tile _tile)
    {
        if (_tile.TileArchetype.CollectGoalWhenDamaged) CollectTile(_tile);
    }

    public override IEnumerable<GoalDestroyInfo> GetGoalPositions(BoardState _boardState)
    {
        if (targetCounts is null) throw new InvalidOperationException("Goal has not been initialised");
        if (!Enabled) yield break;
        foreach (var tile in _boardState.AllTiles)
        {
            if (tile.State != TileState.AtRest || tile.Removed || FindTarget(tile.TileArchetype) is not { TargetAccomplished: false })
                continue;
            foreach (var position in tile.TileArchetype.GetGoalDestroyPositions(tile, _boardState)) yield return position;
        }
    }

    public override void AddToGoal(BaseFactory _factory, int _amount)
    {
        if (_factory is StandardColour_TileFactory || _factory is not TileFactory { tileArchetype: { } kind })
            throw new Exception($"Invalid factory type! {_factory}");
        AddTo(new TargetTile(kind, _amount));
    }

    public override void UpgradeGoals(Match3Level.ILevelTileCell _entry, BaseFactory? _toFactory, Match3Level _level)
    {
        if (_entry.Factory is not TileFactory oldFactory || _toFactory is not TileFactory) return;
        Raise(new(oldFactory.tileArchetype, _level.GoalContributionOf(_entry, _toFactory) - _level.GoalContributionOf(_entry, oldFactory)));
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

    /// <summary>So many tiles of a kind.</summary>
    public record struct TargetTile(BaseTileArchetype? TileArchetype, int RequiredCount)
    {
        public readonly override string ToString() => $"{NameOf(TileArchetype)}: x{RequiredCount}";
    }

    /// <summary>A kind of tiles that a goal counts.</summary>
    public sealed class TargetTileObject(BaseTileArchetype _archetype) : IGoalTargetObject
    {
        public readonly BaseTileArchetype Archetype = _archetype;

        public string CollectedEvent => Archetype.OnGoalCollectedEvent;

        public Sprite? GetIcon(ViewLibrary _viewLibrary) => _viewLibrary.GetArchetypeIcon(Archetype);
    }

    /// <summary>Counts tiles of one kind.</summary>
    public sealed class TileGoalTarget(Goal _goal, TargetTileObject _targetObject, int _targetCount)
        : GoalTarget(_goal, _targetObject, _targetCount)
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
