namespace Veyra.Match3;

partial class Goal
{
    /// <summary>What the pieces of a level can contribute to its goals of one class.</summary>
    public sealed partial class GoalValidationWrapper(Goal _goal, GoalValidationWrapper.ContributionType _contributionType)
    {
        /// <summary>A goal that asks for exactly what the level's pieces give.</summary>
        public readonly Goal goal = _goal;

        /// <summary>The loosest one met.</summary>
        public ContributionType contributionType = _contributionType;

        public static ContributionType GetMaxContribution(ContributionType? _one, ContributionType? _two) =>
            (ContributionType)Math.Max((int)(_one ?? ContributionType.Standard), (int)(_two ?? ContributionType.Standard));
    }
}
