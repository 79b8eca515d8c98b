using Larkspur.Localisation;

namespace Veyra.Core;

/// <summary>The player's daily goals.</summary>
public sealed class GoalSettings
{
    public List<GoalGenerator> Generators = [];

    /// <summary>Points that fill the bar.</summary>
    public int MaxGoalPoints = 10;

    public List<PrizeCollection> Prizes = [];

    public struct GoalGenerator
    {
        /// <summary>The generator's address in the content.</summary>
        public string Address;

        public GoalGeneratorSettings Settings;
    }

    /// <summary>A step of the bar, at which one of these prizes is won.</summary>
    public struct PrizeCollection
    {
        public int PointsToWin;
        public string[] Prizes;
    }
}

/// <summary>What a goal generator asks for, and what it rewards.</summary>
public sealed class GoalGeneratorSettings
{
    public GoalCategory Category;

    /// <summary>The text that describes the goal.</summary>
    public LocID DescriptionLocId = new();

    public bool ResetsDaily;

    /// <summary>How many things the goal asks for.</summary>
    public int CollectAmount;

    public int RewardGoalPoints;

    /// <summary>In coins.</summary>
    public int RewardCash;

    public int RewardCredits;
}
