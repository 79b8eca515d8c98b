namespace Veyra.Match3;

/// <summary>Collect gems of given colours.</summary>
public sealed class CollectColourTiles_Goal : ComparableGoal<CollectColourTiles_Goal.TargetTile>
{
    [Authored] internal List<TargetTile> targetTiles = [];

    public override IReadOnlyList<TargetTile> Targets => targetTiles;

    public override List<TargetTile> ModifiableTargets => targetTiles;

    public override bool CompareTargetType(TargetTile _first, TargetTile _second) => _first.Colour == _second.Colour;

    public override object? GetTargetData(TargetTile _target) => _target.Colour;

    /// <summary>Once only: a second start keeps the counts.</summary>
    public override void OnLevelStart(BoardState _boardState)
    {
        if (targetCounts is null) base.OnLevelStart(_boardState);
    }

    public override GoalTarget? GetTarget(Tile _tile) =>
        Enabled && targetCounts is not null && _tile is StandardColour_Tile gem ? FindTarget(gem.Colour) : null;

    public override void CollectTile(Tile _tile)
    {
        GetTargets();
        if (_tile is StandardColour_Tile { GoalCollectable: true } gem) Count(FindTarget(gem.Colour));
    }

    public override void OnTileMatched(Tile _tile, TileMatch _match) => CollectTile(_tile);

    /// <summary>Matched gems were counted when they matched.</summary>
    public override void OnTileDestroyed(Tile _tile)
    {
        if (_tile.State != TileState.Matched) CollectTile(_tile);
    }

    public override IEnumerable<GoalDestroyInfo> GetGoalPositions(BoardState _boardState)
    {
        if (targetCounts is null) throw new InvalidOperationException("Goal has not been initialised");
        if (!Enabled) yield break;
        foreach (var tile in _boardState.AllTiles)
        {
            if (tile.State != TileState.AtRest || tile.Removed) continue;
            if (tile is StandardColour_Tile gem && FindTarget(gem.Colour) is { TargetAccomplished: false })
                yield return new GoalDestroyInfo(tile.Position, 0);
            if (tile is IColourSource source && FindTarget(source.SpawnColour) is { TargetAccomplished: false })
                yield return new GoalDestroyInfo(tile.Position, -1);
        }
    }

    public override void AddToGoal(BaseFactory _factory, int _amount)
    {
        if (_factory is RandomColour_TileFactory or Wildcard_TileFactory or StandardColour_TileFactory { Colour: TileColour.Wildcard })
            return;
        if (_factory is not StandardColour_TileFactory { Colour: var colour })
            throw new Exception("Invalid factory type! Expected StandardColour_TileFactory");
        AddTo(new TargetTile(colour, _amount));
    }

    /// <summary>A goal like this one that asks for other gems.</summary>
    public CollectColourTiles_Goal MakeCopy(IEnumerable<TargetTile> _targets) =>
        new() { Name = Name, Enabled = Enabled, targetTiles = [.. _targets] };

    public override string ToString() =>
        "-Collect Colour Tiles Goal- " + string.Concat(targetTiles.Select(target => $"({target.Colour} - {target.RequiredCount}) "));

    private protected override ComparableGoal<TargetTile> CreateCopy(List<TargetTile> targets) =>
        new CollectColourTiles_Goal { targetTiles = targets };

    private protected override GoalTarget CreateCounter(TargetTile target) =>
        new(this, new TargetTileObject(target.Colour), target.RequiredCount);

    private protected override int RequiredCount(TargetTile target) => target.RequiredCount;

    private protected override TargetTile WithCount(TargetTile target, int count) => target with { RequiredCount = count };

    private protected override int HashOfKind(TargetTile target) => (int)target.Colour;

    private protected override void WriteKind(MemoryStream stream, Match3Level.BinarySerializeData tables, TargetTile target) =>
        stream.WriteByteSafe((int)target.Colour);

    private protected override TargetTile ReadTarget(MemoryStream stream, Match3Level.BinarySerializeData tables, int requiredCount) =>
        new(stream.ReadColour(), requiredCount);

    GoalTarget? FindTarget(TileColour colour)
    {
        for (int i = 0; i < targetCounts!.Length; i++)
            if (countedTargets![i].Colour == colour) return targetCounts[i];
        return null;
    }

    /// <summary>So many gems of a colour.</summary>
    public record struct TargetTile(TileColour Colour, int RequiredCount)
    {
        public readonly override string ToString() => $"{Colour}: x{RequiredCount}";
    }

    /// <summary>A colour of gems that a goal counts.</summary>
    public sealed class TargetTileObject(TileColour _colour) : IGoalTargetObject
    {
        public readonly TileColour Colour = _colour;

        public string CollectedEvent => "StandardColourGoalCollected";

        public Sprite? GetIcon(ViewLibrary _viewLibrary) => _viewLibrary.GetColourTileIcon(Colour);
    }
}
