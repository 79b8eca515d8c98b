namespace Veyra.Match3;

/// <summary>A goal made of targets: so many pieces of each of several kinds.</summary>
public abstract partial class ComparableGoal<T> : Goal where T : struct
{
    /// <summary>The targets that have a counter, and at the same places the counters; none before level start.</summary>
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
    public abstract bool CompareTargetType(T _first, T _second);

    /// <summary>What the target names, if anything.</summary>
    public abstract object? GetTargetData(T _target);

    /// <summary>How many more the second target asks for.</summary>
    public int CompareTargetRequiredCount(T _first, T _second) => RequiredCount(_second) - RequiredCount(_first);

    /// <summary>A second target of one kind takes the place of the first.</summary>
    public override void OnLevelStart(BoardState _boardState)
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
        var kind = ((ComparableGoal<T>)sample).Targets[0];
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

    /// <summary>Asks for more of a kind, where the goal asks for it at all.</summary>
    private protected void Raise(T addition)
    {
        var targets = ModifiableTargets;
        for (int i = 0; i < targets.Count; i++)
            if (CompareTargetType(targets[i], addition)) targets[i] = Sum(targets[i], addition);
    }

    T Sum(T target, T addition) => WithCount(target, RequiredCount(target) + RequiredCount(addition));
}
