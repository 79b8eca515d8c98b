namespace Veyra.Match3;

partial class Goal
{
    partial class GoalValidationWrapper
    {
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
