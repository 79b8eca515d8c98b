namespace Veyra.Events;

/// <summary>Rewards for the story's progress wait to be given.</summary>
public struct NarrativeRewardsReadyEvent;
