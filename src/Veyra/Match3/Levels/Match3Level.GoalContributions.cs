namespace Veyra.Match3;

partial class Match3Level
{
    /// <summary>What an entry would add to its goal if the given factory made its piece.</summary>
    internal int GoalContributionOf(ILevelTileCell entry, BaseFactory factory)
    {
        factory.Archetype.GetGoalContribution(out int contribution, out _, ref factory, out _, this, entry);
        return contribution;
    }
}
