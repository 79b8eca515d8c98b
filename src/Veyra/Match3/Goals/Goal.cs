namespace Veyra.Match3;

/// <summary>
/// Something a level asks for. Each board uses copies of the level's goals, which get their counters at level start and are told
/// what happens to its pieces.
/// </summary>
public abstract class Goal : SettingsAsset
{
    /// <summary>A disabled goal counts nothing and needs no pieces, but must still be reached to win the level.</summary>
    [NotAuthored] public bool Enabled = true;

    /// <summary>A hash of what the goal asks for.</summary>
    public virtual int SettingsHash => TextHash.Of(GetType().Name);

    /// <summary>How many pieces are still to collect.</summary>
    public abstract int GoalPiecesRemaining { get; }

    public bool GoalCompete()
    {
        foreach (var target in GetTargets())
            if (!target.TargetAccomplished) return false;
        return true;
    }

    public int GoalDistance(BoardState boardState)
    {
        int distance = 0;
        foreach (var target in GetTargets()) distance += target.GetGoalDistance(boardState);
        return distance;
    }

    /// <summary>Creates the counters.</summary>
    public abstract void OnLevelStart(BoardState boardState);

    /// <exception cref="InvalidOperationException">The level has not started.</exception>
    public abstract GoalTarget[] GetTargets();

    /// <summary>What the goal asks for, as text for messages and lists.</summary>
    public abstract IEnumerable<string> GetTargetNames();

    /// <summary>The squares to destroy to make progress on the goal, based on the current board.</summary>
    public abstract IEnumerable<GoalDestroyInfo> GetGoalPositions(BoardState boardState);

    public abstract GoalTarget? GetTarget(Tile tile);

    public abstract GoalTarget? GetTarget(Cell cell);

    public abstract void CollectTile(Tile tile);

    public abstract void CollectCell(Cell cell);

    public abstract void OnTileMatched(Tile tile, TileMatch match);

    public abstract void OnTileDestroyed(Tile tile);

    public abstract void OnTileDamaged(Tile tile);

    public abstract void OnCellDestroyed(Cell cell);

    public abstract void OnCellDamaged(Cell cell);

    public abstract void OnBoardTick(BoardState boardState);

    public abstract bool GoalAtPosition(BoardState boardState, Int2 position);

    /// <summary>Whether the goal still needs this tile.</summary>
    public abstract bool TileRequired(Tile tile);

    public abstract void InstantlyCompleteGoal();

    /// <summary>A copy with the same targets, and its own counters at the same values.</summary>
    public abstract Goal Clone();

    /// <summary>A copy for another level, without counters. Its targets can be changed without affecting these.</summary>
    public abstract Goal CloneForLevel();

    /// <summary>When a level entry gets a stronger factory, asks for the extra pieces that this gives.</summary>
    /// <param name="entry">Still with its old factory.</param>
    public virtual void UpgradeGoals(Match3Level.ILevelTileCell entry, BaseFactory? toFactory, Match3Level level) { }

    /// <summary>Asks for more of what the factory makes.</summary>
    public abstract void AddToGoal(BaseFactory factory, int amount);

    /// <summary>Compares the goal with what its level can deliver.</summary>
    /// <param name="goals">All goals of the level.</param>
    /// <param name="otherGoal">What the level's pieces provide, as a goal of this class.</param>
    /// <param name="strict">Whether to report every kind of piece that no goal asks for.</param>
    /// <param name="generateErrors">Whether to add messages to <paramref name="errors"/>.</param>
    /// <param name="fixGoal">Whether to correct the goal so that it fits.</param>
    /// <returns>True if there were no faults.</returns>
    public abstract bool ValidateAgainst(IReadOnlyList<Goal?> goals, GoalValidationWrapper otherGoal, bool strict, bool generateErrors,
        List<string>? errors, bool fixGoal);

    /// <summary>How many this goal asks for of the one kind that the sample names.</summary>
    internal abstract int CountOf(Goal sample);

    private protected static string NameOf(EngineObject? kind) => kind.OrNull()?.Name ?? "";

    /// <summary>Reads a goal of the class that the data names.</summary>
    public static Goal GenerateFromBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData)
    {
        var goal = BinaryKinds.Create<Goal>(serializeData.ReadStringCache(stream), "goal");
        goal.Name = goal.GetType().Name;
        goal.DeserializeBinary(stream, serializeData);
        return goal;
    }

    public virtual void SerializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData) =>
        serializeData.WriteStringCache(stream, GetType().FullName!);

    public virtual void DeserializeBinary(MemoryStream stream, Match3Level.BinarySerializeData serializeData) { }

    /// <summary>What the pieces of a level can contribute to its goals of one class.</summary>
    public sealed class GoalValidationWrapper(Goal goal, GoalValidationWrapper.ContributionType contributionType)
    {
        /// <summary>A goal that asks for exactly what the level's pieces give.</summary>
        public readonly Goal goal = goal;

        /// <summary>The loosest type found.</summary>
        public ContributionType contributionType = contributionType;

        public static ContributionType GetMaxContribution(ContributionType? one, ContributionType? two) =>
            (ContributionType)Math.Max((int)(one ?? ContributionType.Standard), (int)(two ?? ContributionType.Standard));

        /// <summary>How many pieces a level can deliver, from the strictest to the loosest.</summary>
        public enum ContributionType
        {
            /// <summary>Exactly the given number.</summary>
            Standard = 0,

            /// <summary>At least the given number.</summary>
            MoreThanNeeded = 1,

            /// <summary>Any number.</summary>
            Infinite = 2,
        }
    }
}

/// <summary>A square to destroy to make progress on a goal. Lower priorities come first.</summary>
public readonly record struct GoalDestroyInfo(Int2 position, int priority);
