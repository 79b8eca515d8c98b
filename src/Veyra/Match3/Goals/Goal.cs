namespace Veyra.Match3;

/// <summary>
/// Something a level asks for. Each board plays on copies of the level's goals: they get their counters at level start and
/// hear of what happens to its pieces.
/// </summary>
public abstract class Goal : SettingsAsset
{
    /// <summary>A disabled goal counts nothing and needs no piece, yet has to be reached before the level is won.</summary>
    [NotAuthored] public bool Enabled = true;

    /// <summary>A fingerprint of what the goal asks for.</summary>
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

    /// <summary>Makes the counters.</summary>
    public abstract void OnLevelStart(BoardState boardState);

    /// <exception cref="InvalidOperationException">The level has not started.</exception>
    public abstract GoalTarget[] GetTargets();

    /// <summary>What is asked for, as texts for messages and lists.</summary>
    public abstract IEnumerable<string> GetTargetNames();

    /// <summary>Squares whose destruction would bring the goal forward, read from the board as it is when asked.</summary>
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

    /// <summary>A goal with the same targets and counters of its own that stand where these do.</summary>
    public abstract Goal Clone();

    /// <summary>A goal for another level, without counters, whose targets can change without touching these.</summary>
    public abstract Goal CloneForLevel();

    /// <summary>Follows a level entry that gets a stronger factory: asks for as many pieces more as that one gives.</summary>
    /// <param name="entry">Still with its old factory.</param>
    public virtual void UpgradeGoals(Match3Level.ILevelTileCell entry, BaseFactory? toFactory, Match3Level level) { }

    /// <summary>Asks for more of what the factory makes.</summary>
    public abstract void AddToGoal(BaseFactory factory, int amount);

    /// <summary>Compares the goal with what its level can deliver.</summary>
    /// <param name="goals">All goals of the level.</param>
    /// <param name="otherGoal">What the level's pieces amount to, as a goal of this class.</param>
    /// <param name="strict">Whether to report every kind of piece that no goal asks for.</param>
    /// <param name="generateErrors">Whether to add messages to <paramref name="errors"/>.</param>
    /// <param name="fixGoal">Whether to change the goal until it fits.</param>
    /// <returns>True when nothing was wrong.</returns>
    public abstract bool ValidateAgainst(IReadOnlyList<Goal?> goals, GoalValidationWrapper otherGoal, bool strict, bool generateErrors,
        List<string>? errors, bool fixGoal);

    /// <summary>How many this goal asks for of the one kind that another names.</summary>
    internal abstract int CountOf(Goal sample);

    private protected static string NameOf(EngineObject? kind) => kind.OrNull()?.Name ?? "";

    /// <summary>Reads a goal of whatever class the data names.</summary>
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

        /// <summary>The loosest one met.</summary>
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

/// <summary>A square whose destruction would bring a goal forward. Lower priorities matter first.</summary>
public readonly record struct GoalDestroyInfo(Int2 position, int priority);
