using static Veyra.Match3.Goal.GoalValidationWrapper;

namespace Veyra.Match3;

/// <summary>The rules shared by all pieces of one kind, on every board. They are stateless: pieces and boards are passed in.</summary>
public interface ICellTileArchetype
{
    string Name { get; }

    /// <summary>When false, damage is ignored.</summary>
    bool TakesDamage { get; }

    /// <summary>Name of the event fired when a piece survives a hit; empty for none.</summary>
    string OnDamagedEvent { get; }

    /// <summary>Name of the event fired when damage destroys a piece; empty for none.</summary>
    string OnDestroyedEvent { get; }

    /// <summary>What one level entry of this kind adds to which goal. True when it adds something.</summary>
    /// <param name="goalType">The class of goals it counts for, if any.</param>
    /// <param name="factory">The entry's factory. A kind may replace it with the one whose pieces the goal counts.</param>
    bool GetGoalContribution(out int contribution, out Type? goalType, ref BaseFactory factory, out ContributionType contributionType,
        Match3Level level, Match3Level.ILevelTileCell tile);

    /// <summary>Whether level checks report pieces of this kind that no goal asks for.</summary>
    bool ValidateMissing { get; }

    /// <summary>Parses a placement value.</summary>
    T GetParameter<T>(int parameterIndex, string parameterString);

    /// <summary>Once per tick for each kind on the board.</summary>
    void OnBoardTick(BoardState boardState);

    /// <summary>Once for each kind when the board rests after a move.</summary>
    void OnBoardRestAfterMove(BoardState boardState);

    /// <summary>Once for each kind when the board starts.</summary>
    void OnBoardSpawned(BoardState boardState);
}
