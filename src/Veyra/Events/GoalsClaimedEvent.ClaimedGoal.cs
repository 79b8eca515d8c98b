namespace Veyra.Events;

public partial struct GoalsClaimedEvent
{
    public struct ClaimedGoal
    {
        public string GoalId;
        public string GoalGeneratorName;
        public int RewardedCredits;
    }
}
