namespace Veyra.Core;

/// <summary>What a generator of goals asks for and gives.</summary>
public sealed class GoalGeneratorSettings
{
    public GoalCategory Category;

    /// <summary>The hash of the text that describes the goal.</summary>
    public int DescriptionLocId;

    public bool ResetsDaily;

    /// <summary>How many things the goal asks for.</summary>
    public int CollectAmount;

    public int RewardGoalPoints;

    /// <summary>In coins.</summary>
    public int RewardCash;

    public int RewardCredits;
}
