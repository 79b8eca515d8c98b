using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>A goal made up of targets, each a number of pieces of one kind.</summary>
public abstract class ComparableGoal<T> : Goal where T : struct
{
    /// <summary>The targets that have a counter, and the counters at the same indexes. Null before the level starts.</summary>
    private protected T[]? countedTargets;
    private protected GoalTarget[]? targetCounts;

    public abstract IReadOnlyList<T> Targets { get; }

    public abstract List<T> ModifiableTargets { get; }

    public override int SettingsHash
    {
        get
        {
            int hash = base.SettingsHash;
            foreach (var target in Targets) hash = hash * 961 + HashOfKind(target) * 31 + RequiredCount(target);
            return hash;
        }
    }

    public override int GoalPiecesRemaining
    {
        get
        {
            int remaining = 0;
            foreach (var target in GetTargets()) remaining += target.Remaining;
            return remaining;
        }
    }

    /// <summary>Whether both targets name the same kind of piece.</summary>
    public abstract bool CompareTargetType(T first, T second);

    /// <summary>The kind that the target names, if any.</summary>
    public abstract object? GetTargetData(T target);

    /// <summary>How many more the second target asks for.</summary>
    public int CompareTargetRequiredCount(T first, T second) => RequiredCount(second) - RequiredCount(first);

    /// <summary>A second target of the same kind replaces the first.</summary>
    public override void OnLevelStart(BoardState boardState)
    {
        var counted = new List<T>();
        foreach (var target in Targets)
        {
            if (GetTargetData(target) is null || RequiredCount(target) < 1) continue;
            int same = counted.FindIndex(other => CompareTargetType(other, target));
            if (same < 0) counted.Add(target);
            else counted[same] = target;
        }
        countedTargets = [.. counted];
        targetCounts = Array.ConvertAll(countedTargets, CreateCounter);
    }

    public override GoalTarget[] GetTargets() => targetCounts ?? throw new InvalidOperationException("OnLevelStart has not been called");

    public override IEnumerable<string> GetTargetNames() => Targets.Select(target => target.ToString()!);

    public override void InstantlyCompleteGoal()
    {
        if (targetCounts is null) return;
        foreach (var target in targetCounts) target.CurrentCount = target.TargetCount;
    }

    public override Goal Clone()
    {
        var copy = CreateCopy(ModifiableTargets);
        copy.Name = Name;
        copy.Enabled = Enabled;
        if (targetCounts is null) return copy;
        copy.countedTargets = countedTargets;
        copy.targetCounts = new GoalTarget[targetCounts.Length];
        for (int i = 0; i < targetCounts.Length; i++) copy.targetCounts[i] = targetCounts[i].CopyFor(copy);
        return copy;
    }

    public override Goal CloneForLevel()
    {
        var copy = CreateCopy([.. ModifiableTargets]);
        copy.Name = Name;
        copy.Enabled = Enabled;
        return copy;
    }

    internal override int CountOf(Goal sample)
    {
        // Some pieces never count towards a goal, which leaves the sample empty.
        if (((ComparableGoal<T>)sample).Targets is not [var kind, ..]) return 0;
        return Targets.Where(target => CompareTargetType(target, kind)).Sum(RequiredCount);
    }

    private protected abstract ComparableGoal<T> CreateCopy(List<T> targets);

    private protected abstract GoalTarget CreateCounter(T target);

    private protected abstract int RequiredCount(T target);

    private protected abstract T WithCount(T target, int count);

    private protected abstract int HashOfKind(T target);

    private protected static int HashOfName(EngineObject? kind) => kind == null ? 0 : TextHash.Of(kind.Name);

    private protected static void Count(GoalTarget? target)
    {
        if (target is not null) target.CurrentCount++;
    }

    private protected void AddTo(T addition)
    {
        var targets = ModifiableTargets;
        int index = targets.FindIndex(target => CompareTargetType(target, addition));
        if (index < 0) targets.Add(addition);
        else targets[index] = Sum(targets[index], addition);
    }

    /// <summary>Asks for more of a kind, if the goal asks for it at all.</summary>
    private protected void Raise(T addition)
    {
        var targets = ModifiableTargets;
        for (int i = 0; i < targets.Count; i++)
            if (CompareTargetType(targets[i], addition)) targets[i] = Sum(targets[i], addition);
    }

    T Sum(T target, T addition) => WithCount(target, RequiredCount(target) + RequiredCount(addition));

    /// <summary>The smallest size of a target in bytes: its count, plus one for its kind.</summary>
    const int TargetSize = 3;

    public override void SerializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        base.SerializeBinary(stream, serializeData);
        stream.WriteByteSafe(Targets.Count);
        foreach (var target in Targets)
        {
            stream.WriteUShortSafe(RequiredCount(target));
            WriteKind(stream, serializeData, target);
        }
    }

    public override void DeserializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        base.DeserializeBinary(stream, serializeData);
        ModifiableTargets.Clear();
        ModifiableTargets.AddRange(Match3Level.ReadRecords(stream, stream.ReadByte(), TargetSize, "targets",
            () => ReadTarget(stream, serializeData, stream.ReadUShort())));
    }

    private protected abstract void WriteKind(MemoryStream stream, Match3Level.BinarySerializeData tables, T target);

    private protected abstract T ReadTarget(MemoryStream stream, Match3Level.BinarySerializeData tables, int requiredCount);

    private protected static void WriteArchetype(MemoryStream stream, Match3Level.BinarySerializeData tables, BaseArchetype? archetype)
    {
        stream.WriteBool(archetype != null);
        if (archetype != null) tables.WriteReference(stream, archetype);
    }

    private protected static Archetype? ReadArchetype<Archetype>(MemoryStream stream,
        Match3Level.BinarySerializeData tables) where Archetype : BaseArchetype =>
        stream.ReadBool() ? tables.ReadAssetReference<Archetype>(stream) : null;

    // Goals override the methods for what they count, and ignore everything else.

    public override GoalTarget? GetTarget(Tile tile) => null;

    public override GoalTarget? GetTarget(Cell cell) => null;

    public override bool TileRequired(Tile tile) => GetTarget(tile) is { TargetAccomplished: false };

    public override bool GoalAtPosition(BoardState boardState, Int2 position) =>
        Enabled && boardState.Tiles.Contains(position) && boardState.Tiles[position] is { } tile && TileRequired(tile);

    public override void CollectTile(Tile tile) { }

    public override void CollectCell(Cell cell) { }

    public override void OnTileMatched(Tile tile, TileMatch match) { }

    public override void OnTileDestroyed(Tile tile) { }

    public override void OnTileDamaged(Tile tile) { }

    public override void OnCellDestroyed(Cell cell) { }

    public override void OnCellDamaged(Cell cell) { }

    public override void OnBoardTick(BoardState boardState) { }

    public override bool ValidateAgainst(IReadOnlyList<Goal?> goals, GoalValidationWrapper otherGoal, bool strict, bool generateErrors,
        List<string>? errors, bool fixGoal)
    {
        if (otherGoal.goal is not ComparableGoal<T> potentialGoal) throw new Exception("Invalid goal type! Must be ComparableGoal");
        bool valid = true;

        CheckRequired();
        CheckMissing();
        return valid;

        void Report(string error)
        {
            valid = false;
            if (generateErrors) errors?.Add(error);
        }

        void CheckRequired()
        {
            var targets = ModifiableTargets;
            for (int i = 0; i < targets.Count; i++)
            {
                var target = targets[i];
                if (GetTargetData(target) is null) continue;
                bool found = false;
                foreach (var potential in potentialGoal.Targets)
                {
                    if (!CompareTargetType(target, potential)) continue;
                    found = true;
                    int surplus = CompareTargetRequiredCount(target, potential);
                    bool fits = otherGoal.contributionType switch
                    {
                        ContributionType.Standard => surplus == 0,
                        ContributionType.MoreThanNeeded => surplus >= 0,
                        _ => true,
                    };
                    if (fits) continue;
                    Report($"Required count mismatch, goal is ({target}) but found ({potential}) on map");
                    if (surplus < 0) Report($"Goal target is impossible! ({target})");
                    if (fixGoal) targets[i] = potential;
                }
                if (found) continue;
                Report($"Required goal mismatch, goal is ({target}) but none were found on the map!");
                Report($"Goal target is impossible! ({target})");
                if (fixGoal) targets.RemoveAt(i--);
            }
        }

        void CheckMissing()
        {
            foreach (var potential in potentialGoal.Targets)
            {
                if (!strict && GetTargetData(potential) is not ICellTileArchetype { ValidateMissing: true }) continue;
                var kin = goals.Where(other => other != null && other != this && other.GetType() == GetType());
                if (AsksFor(this, potential) || kin.Any(other => AsksFor((ComparableGoal<T>)other!, potential))) continue;
                Report("Required goal mismatch, goal is missing: "
                    + $"{potential} {(strict ? "" : "(Tile or Cell archetype has 'AlwaysValidate' enabled!)")}");
                if (fixGoal) ModifiableTargets.Add(potential);
            }
        }

        bool AsksFor(ComparableGoal<T> goal, T potential) => goal.Targets.Any(target => CompareTargetType(target, potential));
    }
}
