namespace Veyra.Events;

/// <summary>Rewards for the story's progress have been claimed.</summary>
public struct ChapterCompleteRewardsClaimedEvent
{
    public int CoinsEarned;
    public int CreditsEarned;
}
