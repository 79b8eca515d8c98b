namespace Veyra.Match3;

/// <summary>Collect gems of given colours.</summary>
public sealed class CollectColourTiles_Goal : ComparableGoal<CollectColourTiles_Goal.TargetTile>
{
    [Authored] internal List<TargetTile> targetTiles = [];

    public override IReadOnlyList<TargetTile> Targets => targetTiles;

    public override List<TargetTile> ModifiableTargets => targetTiles;

    public override bool CompareTargetType(TargetTile first, TargetTile second) => first.Colour == second.Colour;

    public override object? GetTargetData(TargetTile target) => target.Colour;

    /// <summary>Runs only once: a second start keeps the counts.</summary>
    public override void OnLevelStart(BoardState boardState)
    {
        if (targetCounts is null) base.OnLevelStart(boardState);
    }

    public override GoalTarget? GetTarget(Tile tile) =>
        Enabled && targetCounts is not null && tile is StandardColour_Tile gem ? FindTarget(gem.Colour) : null;

    public override void CollectTile(Tile tile)
    {
        GetTargets();
        if (tile is StandardColour_Tile { GoalCollectable: true } gem) Count(FindTarget(gem.Colour));
    }

    public override void OnTileMatched(Tile tile, TileMatch match) => CollectTile(tile);

    /// <summary>Matched gems were counted when they matched.</summary>
    public override void OnTileDestroyed(Tile tile)
    {
        if (tile.State != TileState.Matched) CollectTile(tile);
    }

    public override IEnumerable<GoalDestroyInfo> GetGoalPositions(BoardState boardState)
    {
        if (targetCounts is null) throw new InvalidOperationException("Goal has not been initialised");
        if (!Enabled) yield break;
        foreach (var tile in boardState.AllTiles)
        {
            if (tile.State != TileState.AtRest || tile.Removed) continue;
            if (tile is StandardColour_Tile gem && FindTarget(gem.Colour) is { TargetAccomplished: false })
                yield return new GoalDestroyInfo(tile.Position, 0);
            if (tile is IColourSource source && FindTarget(source.SpawnColour) is { TargetAccomplished: false })
                yield return new GoalDestroyInfo(tile.Position, -1);
        }
    }

    public override void AddToGoal(BaseFactory factory, int amount)
    {
        if (factory is RandomColour_TileFactory or Wildcard_TileFactory or StandardColour_TileFactory { Colour: TileColour.Wildcard })
            return;
        if (factory is not StandardColour_TileFactory { Colour: var colour })
            throw new Exception("Invalid factory type! Expected StandardColour_TileFactory");
        AddTo(new TargetTile(colour, amount));
    }

    /// <summary>A copy of this goal that asks for other gems.</summary>
    public CollectColourTiles_Goal MakeCopy(IEnumerable<TargetTile> targets) =>
        new() { Name = Name, Enabled = Enabled, targetTiles = [.. targets] };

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

    /// <summary>A number of gems of one colour.</summary>
    public record struct TargetTile(TileColour Colour, int RequiredCount)
    {
        public readonly override string ToString() => $"{Colour}: x{RequiredCount}";
    }

    /// <summary>A gem colour that a goal counts.</summary>
    public sealed class TargetTileObject(TileColour colour) : IGoalTargetObject
    {
        public readonly TileColour Colour = colour;

        public string CollectedEvent => "StandardColourGoalCollected";

        public Sprite? GetIcon(ViewLibrary viewLibrary) => viewLibrary.GetColourTileIcon(Colour);
    }
}
