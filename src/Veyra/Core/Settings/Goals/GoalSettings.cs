namespace Veyra.Core;

/// <summary>The player's daily goals.</summary>
public sealed partial class GoalSettings
{
    public List<GoalGenerator> Generators = [];

    /// <summary>Points that fill the bar.</summary>
    public int MaxGoalPoints = 10;

    public List<PrizeCollection> Prizes = [];
}
